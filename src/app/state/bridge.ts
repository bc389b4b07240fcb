import { InjectionToken } from '@angular/core';
import type { BridgeObjects } from '#bridge/objects';
import { callHost } from './host-connection.ts';
import { translate } from './language/translate.ts';

export { getPathsForFiles, listen } from './host-connection.ts';

/** The host words what went wrong in English. */
function failInUsersLanguage(error: unknown): never {
  if (error instanceof Error) error.message = translate(error.message);
  throw error;
}

/** The members of a host object, each a call. Angular and promises ask for two names of their own. */
export const hostObject = <Name extends string & keyof BridgeObjects>(name: Name) =>
  new Proxy({} as BridgeObjects[Name], {
    get: (_, member) =>
      typeof member === 'symbol' || member === 'then' || member === 'ngOnDestroy'
        ? undefined
        : (...args: unknown[]) => callHost(name, member, args).catch(failInUsersLanguage),
  });

const bridgeToken = <Name extends string & keyof BridgeObjects>(name: Name) =>
  new InjectionToken<BridgeObjects[Name]>(name, { factory: () => hostObject(name) });

export const ApiBridgeService = bridgeToken('api');
export const DialogsBridgeService = bridgeToken('dialogs');
export const DatabaseBridgeService = bridgeToken('db');
export const JobTemplatesBridgeService = bridgeToken('jobs_templates_db');
export const FirmwareBridgeService = bridgeToken('inst_firmware_db');
export const InstrumentBridgeService = bridgeToken('instrument');
export const NimbrelBridgeService = bridgeToken('nimbrel');
export const HostMessagesBridgeService = bridgeToken('hostMessages');
export const FileAccessBridgeService = bridgeToken('fileAccess');
export const JumboReportBridgeService = bridgeToken('jumboReport');
export const ReportBridgeService = bridgeToken('reportService');
