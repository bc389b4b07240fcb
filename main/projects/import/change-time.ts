/**
 * Returns the other 59 times of the same minute, later ones first, in the notation of the given time. Returns an empty
 * list for a text that isn't a date and time.
 */
function otherSeconds(time: string): string[] {
  const [date, clock, ...rest] = time.split('T');
  const [hours, minutes, seconds, ...zone] = clock?.split(':') ?? [];
  const secondOfTime = Number(/^\d+/.exec(seconds ?? '')?.[0]);
  if (rest.length || seconds === undefined || !(secondOfTime <= 59)) return [];
  const withSecond = (second: number) =>
    `${date}T${[hours, minutes, String(second).padStart(2, '0') + seconds.slice(2), ...zone].join(':')}`;
  const later = Array.from({ length: 59 - secondOfTime }, (_, i) => withSecond(secondOfTime + 1 + i));
  const earlier = Array.from({ length: secondOfTime }, (_, i) => withSecond(secondOfTime - 1 - i));
  return [...later, ...earlier];
}

/** Returns a time one second later, or earlier when the minute ends. */
export const changeTime = (time: string): string | undefined => otherSeconds(time)[0];

/** Finds a free test time for a merged result. With the time of its parts it would count as their duplicate. */
export const freeTime = (time: string, isTaken: (time: string) => boolean): string =>
  [time, ...otherSeconds(time)].find((candidate) => !isTaken(candidate)) ?? time;
