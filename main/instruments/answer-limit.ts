/** What the limit of an answer ends with. */
export const timeoutError = () => Object.assign(new Error('Timeout has occurred'), { name: 'TimeoutError' });
