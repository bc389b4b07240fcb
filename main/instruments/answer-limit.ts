/** What the limit of an answer ends with. */
export const timeoutError = () =>
  Object.assign(new Error('The instrument did not answer in time'), { name: 'TimeoutError' });

/** For one answer, also while pieces of it still come. The slowest ports take so long for 10 MB. */
export const MAX_ANSWER_MS = 15 * 60_000;
export const answerTooLarge = () => new Error('The answer of the instrument is too large');
