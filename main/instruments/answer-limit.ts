/** The error of a question whose answer took too long. */
export const timeoutError = () =>
  Object.assign(new Error('The instrument did not answer in time'), { name: 'TimeoutError' });

/** Limits a whole answer, even while pieces of it still arrive. The slowest ports need that long for 10 MB. */
export const MAX_ANSWER_MS = 15 * 60_000;
export const answerTooLarge = () => new Error('The answer of the instrument is too large');
