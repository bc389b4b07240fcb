/** All files of a drop, those in dropped folders too. */
export async function droppedFiles({ items, files }: DataTransfer): Promise<File[]> {
  const entries = [...items].flatMap((item) => item.webkitGetAsEntry?.() ?? []); // gone after the first wait
  const loose = [...files];
  return entries.length ? (await Promise.all(entries.map(filesBelow))).flat() : loose;
}

async function filesBelow(entry: FileSystemEntry): Promise<File[]> {
  if (entry.isFile) return [await new Promise<File>((...done) => (entry as FileSystemFileEntry).file(...done))];
  const reader = (entry as FileSystemDirectoryEntry).createReader();
  const found: File[] = [];
  for (;;) {
    const some = await new Promise<FileSystemEntry[]>((...done) => reader.readEntries(...done)); // 100 at a time
    if (!some.length) return found;
    for (const files of await Promise.all(some.map(filesBelow))) found.push(...files);
  }
}
