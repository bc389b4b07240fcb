/**
 * For requests that may be repeated before they are answered, such as reloading a list. Call the returned function at
 * the beginning of each request. It returns a signal that is aborted when the next request begins, so that only the
 * newest answer counts.
 */
export function onlyNewest() {
  let newest = new AbortController();
  return function begin(): AbortSignal {
    newest.abort();
    newest = new AbortController();
    return newest.signal;
  };
}
