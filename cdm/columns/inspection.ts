import { measurementGroup, status, text } from './build-columns.ts';

const configuration = 'tests[0].configuration';

/** Paths of the verdicts on the first end face. `gridValues` replaces these by verdicts on all end faces together. */
export const overallVerdictPath = 'tests[0].results.data.endfaces[0].overallEvaluationResult.passesAll';
export const zoneVerdictPaths = Array.from(
  { length: 6 },
  (_, zone) => `tests[0].results.data.endfaces[0].overallEvaluationResult.zones[${zone}].passesAll`,
);

const zones = zoneVerdictPaths.map((path, zone) => status(`zone${zone + 1}`, `Zone ${zone + 1}`, path));

export const inspectionColumns = measurementGroup(
  'fiberInspection',
  [
    status('passesAll', 'End Faces', overallVerdictPath),
    ...zones.slice(0, 4),
    text('profileName', 'Profile', `${configuration}.profileName`),
  ],
  [
    ...zones.slice(4),
    text('connectorType', 'Connector', `${configuration}.connectorType || ${configuration}.connectorDefinitionName`),
    text('opticalSettingName', 'Optical Setting', `${configuration}.opticalSettingName`),
  ],
);
