import { Ajv, type ValidateFunction } from 'ajv';
import type { CDM } from './document.ts';

const text = { type: 'string' };

/** What a document must have to be stored. */
export const cdmSchema = {
  type: 'object',
  required: ['tests', 'assetInfo'],
  properties: {
    cdmVersion: text,
    tests: { type: 'array', minItems: 1, items: { $ref: '#/$defs/test' } },
    assetInfo: { $ref: '#/$defs/assetInfo' },
  },
  $defs: {
    test: {
      type: 'object',
      required: ['type', 'label', 'results'],
      properties: {
        type: text,
        label: text,
        results: {
          type: 'object',
          required: ['status', 'testTime', 'data'],
          properties: { status: text, testTime: text, data: { type: 'object' } },
        },
      },
    },
    // Older documents have a text or a list here, so only null is refused: reading a member of null would throw.
    assetInfo: {
      type: ['object', 'array', 'string', 'number', 'boolean'],
      required: ['assetType'],
      properties: { assetType: text, uniqueId: text, model: text, serialNo: text, swVersion: text },
    },
  },
} as const;

export interface SchemaError {
  /** Such as "/tests/0/results/testTime"; '' for the document itself. */
  path: string;
  message: string;
  value: unknown;
}

/** Compiled when it is first needed: most threads that load this never check a document. */
let compiled: ValidateFunction<CDM> | undefined;
const compile = () => new Ajv({ allErrors: true, strictTypes: false, verbose: true }).compile<CDM>(cdmSchema);

/** Checks a document that comes from outside. Only for the host: the security policy of the window blocks Ajv. */
export function checkCdm(document: unknown): { ok: true; cdm: CDM } | { ok: false; errors: readonly SchemaError[] } {
  compiled ??= compile();
  const isValid = compiled;
  if (isValid(document)) return { ok: true, cdm: document };
  const errors = (isValid.errors ?? []).map(({ instancePath, message = '', data }) => ({
    path: instancePath,
    message,
    value: data,
  }));
  return { ok: false, errors };
}
