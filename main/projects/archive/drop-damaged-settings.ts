import { Ajv } from 'ajv';
import type { ProjectDocument } from '#bridge/db';

// Older projects may have null in place of any setting.
const text = { type: ['string', 'null'] };
const listOf = (items: object) => ({ type: ['array', 'null'], items });
const recordOf = (values: object) => ({ type: ['object', 'null'], additionalProperties: values });

const columns = listOf({ type: 'object' });
const columnGroup = { type: ['object', 'null'], properties: { common: columns, measurements: columns } };
const schema = {
  properties: {
    columnsOverlay: columns,
    reportInformation: recordOf(text),
    settings: {
      type: 'object',
      properties: {
        levelUnits: text,
        distanceUnits: text,
        profile: { type: ['object', 'null'], properties: { name: text, levels: listOf(text) } },
        reportInformation: recordOf(text),
        columns: recordOf(columnGroup),
        columnGroupOrder: listOf(text),
        gridColumnStates: recordOf(columns),
        gridColumnState: columns,
      },
    },
  },
};

/** Removes settings of a wrong type from an archived project, in place: with them the screens would stay empty. */
export function dropDamagedSettings(project: Partial<ProjectDocument>): void {
  const check = new Ajv({ allErrors: true, allowUnionTypes: true, strictTypes: false }).compile(schema);
  check(project);
  for (const { instancePath } of check.errors ?? []) {
    const [, field = '', setting] = instancePath.split('/'); // such as "/settings/columns/OTDR/common"
    if (field === 'settings' && setting && project.settings) Reflect.deleteProperty(project.settings, setting);
    else Reflect.deleteProperty(project, field);
  }
}
