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

/** What the program offers to each capability. */
export interface Host {
  /** The folder for all data that the program keeps for its user. */
  folder: string;
  /** The folder of the program itself, with its assets. */
  root: string;
  build: BuildSettings & { version: string };
  /** Port of the automation interface. With 0 it takes any free port. */
  port: number | undefined;
  /** A folder that replaces the USB sockets of the computer, for simulated instruments. */
  sockets: string | undefined;
  log: Log;
  settings: UserSettings;
  secrets: Secrets;
  window: MainWindow;
  dialogs: UserDialogs & { members: Dialogs };
  printer: PdfPrinter;
}

/** What the program offers to capabilities that read or store results. */
export interface HostWithProjects extends Host {
  /** Rejects when the database can't be opened. The project database reports this to the user, so others need not. */
  projects: Promise<Projects>;
}

/** What the function `open…(host)` of a capability returns. */
export interface Capability {
  handlers?: Handlers;
  closing?: readonly Closable[];
}
