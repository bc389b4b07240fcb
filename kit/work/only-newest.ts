/**
 * For requests that are repeated before they are answered, such as reloading a list. Returns a function that begins an
 * attempt. Its signal is aborted when the next attempt begins, so that only the newest answer counts.
 */
export function onlyNewest() {
  let newest = new AbortController();
  return function begin(): AbortSignal {
    newest.abort();
    newest = new AbortController();
    return newest.signal;
  };
}
