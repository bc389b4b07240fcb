const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };
const escape = (text: string) => text.replace(/[&<>]/g, (character) => escapes[character] ?? character);

/** A page that uses no files of the screens, because one of them may be the cause of the failure. */
export const failurePage = (title: string, message: string) =>
  Buffer.from(`<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <title>Lumatrace</title>
  <style>
    :root { color-scheme: light dark; font: 16px/1.5 system-ui; }
    body { max-width: 40em; margin: 15vh auto; padding: 0 2em; }
    p { white-space: pre-wrap; }
  </style>
  <h1>${escape(title)}</h1>
  <p>${escape(message)}</p>
</html>`);
