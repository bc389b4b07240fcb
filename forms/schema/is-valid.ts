import { Validator, type Schema } from '@cfworker/json-schema';
import type { JsonSchema } from './json-schema.ts';

/** Not Ajv, which checks in the host: it makes code of a schema, and the window's policy lets none of that run. */
const validators = new WeakMap<JsonSchema, Validator>();

/** Whether a value fits a schema as the standard has it. What can't be checked doesn't fit. */
export function isValid(schema: JsonSchema, value: unknown): boolean {
  try {
    const validator = validators.get(schema) ?? new Validator(schema as Schema);
    validators.set(schema, validator);
    return validator.validate(value).valid;
  } catch {
    return false; // such as a pattern that is none
  }
}
