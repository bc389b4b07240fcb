import { safeFileName } from './safe-file-name.ts';

/**
 * Offers a file of any size and name to the user, who chooses where it is saved. The page can't learn whether the user
 * has saved it: let the host save the file if that matters.
 */
export function saveFile(name: string, content: Blob) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = safeFileName(name);
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000); // the browser reads the content some time after the click
}
