/** Whether `version` is newer than `current`. A preview is older than its release. */
export function isNewer(version: string, current: string): boolean {
  const [numbers, preview] = parts(version);
  const [currentNumbers, currentPreview] = parts(current);
  const byNumbers = compare(numbers, currentNumbers);
  if (byNumbers) return byNumbers > 0;
  if (!preview || !currentPreview) return !preview && !!currentPreview;
  return compare(preview, currentPreview) > 0;
}

function parts(version: string): [numbers: string, preview: string | undefined] {
  const [, numbers = '', preview] = /^v?([^-+]*)(?:-([^+]*))?/.exec(version) ?? [];
  return [numbers, preview];
}

/** Compares the parts between dots: by number where both are numbers. A missing part counts as the lowest. */
function compare(a: string, b: string): number {
  const left = a.split('.');
  const right = b.split('.');
  for (let index = 0; index < Math.max(left.length, right.length); index++) {
    const difference = (left[index] ?? '').localeCompare(right[index] ?? '', 'en', { numeric: true });
    if (difference) return difference;
  }
  return 0;
}
