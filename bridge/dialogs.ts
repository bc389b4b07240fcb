/** A folder as the dialog shows it. */
export interface FolderListing {
  path: string;
  /** Absent for the root of a drive. */
  parent?: string;
  folders: readonly FolderEntry[];
}
export interface FolderEntry {
  name: string;
  path: string;
}

/** `dialogs`: the page shows dialogs for the host, and uses these functions for them. */
export interface Dialogs {
  /**
   * Tells the host that the page listens to events from now on. The host then sends the events that it has held back.
   */
  pageIsReady(): Promise<void>;
  /** Lists a folder, or the nearest one above it that can be read. */
  listFolder(path: string): Promise<FolderListing>;
  /** Returns the folders that a dialog offers to start from: the user's own ones, and the drives. */
  getPlaces(): Promise<FolderEntry[]>;
  /** Returns the path of the new folder. */
  createFolder(parent: string, name: string): Promise<string>;
  /** Reports the user's answer to the dialog `id`. `value` is absent when they have cancelled it. */
  answerDialog(id: number, value?: string): Promise<void>;
  /**
   * Saves a file, and returns whether it was written. When it wasn't, the user has cancelled, or writing has failed; a
   * failure is also reported by the event `save-failed`. Callers that don't need to know use `kit/files/save-file`,
   * which sends nothing to the host.
   */
  saveFile(name: string, content: Uint8Array): Promise<boolean>;
  /**
   * Returns the paths of files that the user has dropped or chosen. `id` is their key in the map `FILES` of the page.
   */
  getChosenPaths(id: number): Promise<string[]>;
}

export interface DialogEvents {
  'choose-folder': { id: number; start: string };
  'show-error': { id: number; title: string; message: string };
  /** Carries the name of a file that could not be written where the user wanted it. */
  'save-failed': string;
}
