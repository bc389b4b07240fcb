import { Validator, type Schema } from '@cfworker/json-schema';
import type { JsonSchema } from './json-schema.ts';

const validators = new WeakMap<JsonSchema, Validator>();

/**
 * Whether a value fits a schema, by all rules of the standard. Returns false when the schema itself is invalid. Ajv
 * can't be used here: it compiles schemas to code, which the content security policy of the window forbids.
 */
export function isValid(schema: JsonSchema, value: unknown): boolean {
  try {
    const validator = validators.get(schema) ?? new Validator(schema as Schema);
    validators.set(schema, validator);
    return validator.validate(value).valid;
  } catch {
    return false; // for example because a pattern is invalid
  }
}
