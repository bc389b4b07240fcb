/**
 * For what is asked again before it is answered, such as a list that is loaded anew: only the newest answer counts.
 * Answers a function that begins an attempt; its signal is aborted as soon as a later one begins.
 */
export function onlyNewest() {
  let newest = new AbortController();
  return function begin(): AbortSignal {
    newest.abort();
    newest = new AbortController();
    return newest.signal;
  };
}
