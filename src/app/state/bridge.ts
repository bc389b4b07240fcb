import { InjectionToken } from '@angular/core';
import type { BridgeObjects } from '#bridge/objects';
import { hostObject } from './host-object.ts';

export { getPathsForFiles, listen } from './host-connection.ts';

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
