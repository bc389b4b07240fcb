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
  if (entry.isFile) return [{ name: entry.name, folder, below: entry.fullPath.slice(folder.name.length + 1) }];
  const reader = (entry as FileSystemDirectoryEntry).createReader();
  const found: FileInFolder[] = [];
  for (;;) {
    const some = await new Promise<FileSystemEntry[]>((...done) => reader.readEntries(...done)); // not all at once
    if (!some.length) return found;
    for (const files of await Promise.all(some.map((each) => filesBelow(each, folder)))) found.push(...files);
  }
}
