import { safeFileName } from './safe-file-name.ts';

/**
 * Offers a file of any size and name to the user, who chooses where it goes. The page never hears what came of it: who has
 * to know lets the host save it.
 */
export function saveFile(name: string, content: Blob) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = safeFileName(name);
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000); // the browser reads it after the click
}
