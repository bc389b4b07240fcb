/**
 * The same minute with each other second, in the notation the time came in; nothing for a text that isn't a date and
 * time. Later seconds come first.
 */
function otherSeconds(time: string): string[] {
  const [date, clock, ...rest] = time.split('T');
  const [hours, minutes, seconds, ...zone] = clock?.split(':') ?? [];
  const whole = Number(/^\d+/.exec(seconds ?? '')?.[0]);
  if (rest.length || seconds === undefined || !(whole <= 59)) return [];
  const at = (second: number) =>
    `${date}T${[hours, minutes, String(second).padStart(2, '0') + seconds.slice(2), ...zone].join(':')}`;
  const later = Array.from({ length: 59 - whole }, (_, i) => at(whole + 1 + i));
  const earlier = Array.from({ length: whole }, (_, i) => at(whole - 1 - i));
  return [...later, ...earlier];
}

/** The same moment a second off. */
export const changeTime = (time: string): string | undefined => otherSeconds(time)[0];

/** A merged result is stored beside those it was made from, so it must have another time to be told from them. */
export const freeTime = (time: string, isTaken: (time: string) => boolean): string =>
  [time, ...otherSeconds(time)].find((each) => !isTaken(each)) ?? time;
