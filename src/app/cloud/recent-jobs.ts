import type { CloudReply, Nimbrel, NimbrelJob } from '#bridge/cloud';
import { addDays, today } from '#kit/dates/calendar';

/** The days from `start` to `end`, both included. */
export interface DateRange {
  start: Date;
  end: Date;
}
export interface FoundJobs {
  jobs: readonly NimbrelJob[];
  /** Whether the service has found more jobs than it returns at once. `jobs` is empty then. */
  tooMany: boolean;
  range?: DateRange;
}
type GetJobs = Nimbrel['getJobs'];

const LOAD_JOBS_LIMIT = 1000;
export const LOAD_JOB_NDAYS = 7;
const MAX_RECENT_RETRIES = 10;

/** Returns the jobs of the days in a range. */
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

/** Returns the jobs of the last week. If there are none, it looks back week by week until it finds some. */
export async function loadRecentJobs(getJobs: GetJobs): Promise<CloudReply<FoundJobs>> {
  const daysAgo = (days: number) => addDays(today(), -days) ?? today();
  for (let attempt = 0; attempt < MAX_RECENT_RETRIES; attempt++) {
    const end = attempt ? daysAgo(LOAD_JOB_NDAYS * attempt + 1) : today();
    const reply = await findJobs(getJobs, { start: daysAgo(LOAD_JOB_NDAYS * (attempt + 1)), end });
    if ('failure' in reply || reply.value.jobs.length || reply.value.tooMany) return reply;
  }
  return { value: { jobs: [], tooMany: false } };
}
