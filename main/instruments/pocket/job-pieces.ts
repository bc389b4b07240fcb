const LONGEST = 126;

/** A job as pieces that the meter can take: they stand between single quotes, so none may hold one. */
export function jobPieces(job: unknown): string[] {
  const json = JSON.stringify(job).replace(/['\ud800-\udfff]/g, escaped); // a character cut in two would be lost
  return Array.from({ length: Math.ceil(json.length / LONGEST) }, (_, place) =>
    json.slice(place * LONGEST, (place + 1) * LONGEST),
  );
}

const escaped = (unit: string) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`;
