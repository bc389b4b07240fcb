/** What to tell of something that was caught. */
export const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error));
