/** What the limit of an answer ends with. */
export const timeoutError = () =>
  Object.assign(new Error('The instrument did not answer in time'), { name: 'TimeoutError' });

/** For one answer, also while pieces of it still come: the largest takes a third of that at the speed of old ports. */
export const LONGEST_ANSWER_MS = 15 * 60_000;
export const answerTooLarge = () => new Error('The answer of the instrument is too large');
