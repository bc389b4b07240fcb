/** Returns the numbers of the first "major.minor" or "major.minor.patch" in a text, at any position. */
const numbersOf = (text = '') =>
  /(\d+)\.(\d+)(?:\.(\d+))?/
    .exec(text)
    ?.slice(1)
    .map((part = '0') => Number(part));

/** Returns false also when one of the versions has no minor number. */
export function versionGreaterOrEqualThanVersion(version: string | undefined, minVersion: string): boolean {
  const left = numbersOf(version);
  const right = numbersOf(minVersion);
  if (!left || !right) return false;
  const difference = left.findIndex((number, index) => number !== right[index]);
  return difference < 0 || (left[difference] ?? 0) > (right[difference] ?? 0);
}
