/** The first "major.minor" or "major.minor.patch" in a text, wherever it stands. */
const numbersOf = (text = '') =>
  /(\d+)\.(\d+)(?:\.(\d+))?/
    .exec(text)
    ?.slice(1)
    .map((part = '0') => Number(part));

/** Whether a version is at least another one; never where one of them has no minor number. */
export function versionGreaterOrEqualThanVersion(version: string | undefined, least: string): boolean {
  const [left, right] = [numbersOf(version), numbersOf(least)];
  if (!left || !right) return false;
  const place = left.findIndex((number, index) => number !== right[index]);
  return place < 0 || (left[place] ?? 0) > (right[place] ?? 0);
}
