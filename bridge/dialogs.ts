/** A folder as the dialog shows it; paths are the system's own. */
export interface FolderListing {
  path: string;
  /** Absent at the top. */
  parent?: string;
  folders: readonly FolderEntry[];
}
export interface FolderEntry {
  name: string;
  path: string;
}

/** `dialogs`: what the page needs for the dialogs that the host asks for. */
export interface Dialogs {
  /** The page listens from now on; what was told earlier follows. */
  pageIsReady(): Promise<void>;
  /** The folder, or the nearest one above it that can be read. */
  listFolder(path: string): Promise<FolderListing>;
  /** Where users start: their own folders, and the drives. */
  getPlaces(): Promise<FolderEntry[]>;
  /** Answers the new folder's path. */
  createFolder(parent: string, name: string): Promise<string>;
  /** The user has answered the dialog of that number; without a value they cancelled it. */
  answerDialog(id: number, value?: string): Promise<void>;
  /**
   * For who has to know whether a file was written; others take `kit/files/save-file`, which sends nothing to the host. False
   * when the user cancels, or the file could not be written: `save-failed` says why.
   */
  saveFile(name: string, content: Uint8Array): Promise<boolean>;
  /** Real paths of files that the user gave to the page, kept there under this number. */
  getChosenPaths(id: number): Promise<string[]>;
}

export interface DialogEvents {
  'choose-folder': { id: number; start: string };
  'show-error': { id: number; title: string; message: string };
  /** The name of a file that could not be written where the user wanted it. */
  'save-failed': string;
}
