import type { CloudReply, Nimbrel, NimbrelJob } from '#bridge/cloud';
import { addDays, today } from '#kit/dates/calendar';

/** Days; the last one belongs to it. */
export interface DateRange {
  start: Date;
  end: Date;
}
export interface FoundJobs {
  jobs: readonly NimbrelJob[];
  /** The service has more than it answers at once, so none are shown. */
  tooMany: boolean;
  range?: DateRange;
}
type GetJobs = Nimbrel['getJobs'];

const LOAD_JOBS_LIMIT = 1000;
export const LOAD_JOB_NDAYS = 7;
const MAX_RECENT_RETRIES = 10;

/** The jobs of the days from `start` to `end`. */
export async function findJobs(getJobs: GetJobs, range: DateRange): Promise<CloudReply<FoundJobs>> {
  const reply = await getJobs({
    startTime: range.start.toISOString(),
    endTime: (addDays(range.end, 1) ?? range.end).toISOString(),
    limit: LOAD_JOBS_LIMIT,
  });
  if ('failure' in reply) return reply;
  const tooMany = reply.value.length >= LOAD_JOBS_LIMIT;
  return { value: tooMany ? { jobs: [], tooMany } : { jobs: reply.value, tooMany, range } };
}

/** The last days first, then week by week back to the first one with jobs. */
export async function loadRecentJobs(getJobs: GetJobs): Promise<CloudReply<FoundJobs>> {
  const daysAgo = (days: number) => addDays(today(), -days) ?? today();
  for (let attempt = 0; attempt < MAX_RECENT_RETRIES; attempt++) {
    const end = attempt ? daysAgo(LOAD_JOB_NDAYS * attempt + 1) : today();
    const reply = await findJobs(getJobs, { start: daysAgo(LOAD_JOB_NDAYS * (attempt + 1)), end });
    if ('failure' in reply || reply.value.jobs.length || reply.value.tooMany) return reply;
  }
  return { value: { jobs: [], tooMany: false } };
}
