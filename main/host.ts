import type { Dialogs } from '#bridge/dialogs';
import type { BuildSettings } from './build-settings.ts';
import type { Closable } from './close-all.ts';
import type { Log } from './log.ts';
import type { Projects } from './projects/database.ts';
import type { Secrets } from './settings/secrets.ts';
import type { UserSettings } from './settings/user-settings.ts';
import type { Handlers } from './window/answer-calls.ts';
import type { UserDialogs } from './window/dialogs.ts';
import type { MainWindow } from './window/main-window.ts';
import type { PdfPrinter } from './window/pdf-printer.ts';

/** What every capability may be handed. */
export interface Host {
  /** Holds everything that the program keeps for its user. */
  folder: string;
  /** The program's own folder, with its assets. */
  root: string;
  build: BuildSettings & { version: string };
  /** Port of the automation interface; 0 takes any. */
  port: number | undefined;
  /** A folder that stands for the computer's USB sockets, for played instruments. */
  sockets: string | undefined;
  log: Log;
  settings: UserSettings;
  secrets: Secrets;
  window: MainWindow;
  dialogs: UserDialogs & { members: Dialogs };
  printer: PdfPrinter;
}

/** For capabilities that read or store results. */
export interface HostWithProjects extends Host {
  /** Fails when the database can't be opened; the user has been told then. */
  projects: Promise<Projects>;
}

/** What a capability's function `open…(host)` answers. */
export interface Capability {
  handlers?: Handlers;
  closing?: readonly Closable[];
}
