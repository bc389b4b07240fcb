/**
 * The same moment a second off, in the notation it came in; nothing for a text that isn't a date and time. Second 59
 * goes back to 58, so that minutes never change.
 */
export function changeTime(time: string): string | undefined {
  const [date, clock, ...rest] = time.split('T');
  const [hours, minutes, seconds, ...zone] = clock?.split(':') ?? [];
  if (rest.length || seconds === undefined) return undefined;
  const whole = /^\d+/.exec(seconds)?.[0];
  if (whole === undefined || Number(whole) > 59) return undefined;
  const changed = Number(whole) === 59 ? 58 : Number(whole) + 1;
  const moved = String(changed).padStart(2, '0') + seconds.slice(2);
  return `${date}T${[hours, minutes, moved, ...zone].join(':')}`;
}
