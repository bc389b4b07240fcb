import { isJobFile } from './result-files.ts';

/** In a folder that the user dropped: only the folder itself is known to the browser. */
export interface FileInFolder {
  readonly name: string;
  readonly folder: File;
  /** From the folder on: "/Monday/F07.sor". */
  readonly below: string;
}
export type GivenFile = File | FileInFolder;

/** All files of a drop, those in dropped folders too. */
export async function droppedFiles({ items }: DataTransfer): Promise<GivenFile[]> {
  // the entries are gone after the first wait
  const given = [...items].map((item) => ({ file: item.getAsFile(), entry: item.webkitGetAsEntry?.() }));
  const files = await Promise.all(
    given.map(async ({ file, entry }) => (file && entry?.isDirectory ? filesBelow(entry, file) : (file ?? []))),
  );
  return files.flat();
}

/** Opening each file takes the browser a millisecond, in which it does nothing else: so they stay closed. */
async function filesBelow(entry: FileSystemEntry, folder: File): Promise<FileInFolder[]> {
  const itself = { name: entry.name, folder, below: entry.fullPath.slice(folder.name.length + 1) };
  if (entry.isFile) return isJobFile(entry.name) ? [] : [itself]; // nobody has chosen it as a result
  const reader = (entry as FileSystemDirectoryEntry).createReader();
  const found: FileInFolder[] = [];
  for (;;) {
    // not all at once
    const some = await new Promise<FileSystemEntry[] | undefined>((done) =>
      reader.readEntries(done, () => done(undefined)),
    );
    if (!some) return [...found, itself]; // can't be read: it is named among what was not imported
    if (!some.length) return found;
    for (const files of await Promise.all(some.map((each) => filesBelow(each, folder)))) found.push(...files);
  }
}
