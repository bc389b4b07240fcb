const units = ['B', 'KB', 'MB', 'GB'];

export function formatBytes(bytes: number): string {
  const exponent = bytes < 1 ? 0 : Math.min(Math.floor(Math.log2(bytes) / 10), units.length - 1);
  return `${Number((bytes / 1024 ** exponent).toFixed(2))} ${units[exponent]}`;
}

/** Returns the bytes that a value takes in memory as JSON, at two a character, or 0 if JSON can't represent it. */
export function estimateDataSize(value: unknown): number {
  try {
    return (JSON.stringify(value) ?? '').length * 2;
  } catch (error) {
    console.warn('[Cache] Could not estimate data size:', error);
    return 0;
  }
}
