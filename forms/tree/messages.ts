import { type Failure, listFailure, valueFailure } from '../schema/failure.ts';
import type { JsonSchema } from '../schema/json-schema.ts';
import type { DynamicPropertyInternal } from './property.ts';

/** One thing that is wrong in a form. */
export interface PropertyValidationError {
  /** The path of the property that is wrong, such as `a.b[2].c`. */
  readonly indexedKeyPath: string;
  /** The titles from the top of the form down to that property. */
  readonly title: readonly string[];
  readonly message: string;
}

/** Returns what is wrong with a property itself, not with its members. A record itself is never wrong. */
export function errorsOf(property: DynamicPropertyInternal): readonly PropertyValidationError[] {
  if (property.type() === 'object') return [];
  const schema = property.schema();
  const value = property.value();
  const findFailure = property.isArray() ? listFailure : valueFailure;
  const failure = findFailure(schema, value, property.required());
  if (!failure) return [];
  const message = failureMessage(failure, schema, value);
  return [{ indexedKeyPath: property.indexedKeyPath(), title: property.titlePath(), message }];
}

/** Returns the message for the user. For a range or a length it names both limits, even if only one is broken. */
export function failureMessage(failure: Failure, schema: JsonSchema, value: unknown): string {
  if (failure === 'required') return $localize`Value is required`;
  if (failure === 'range') return rangeMessage(schema);
  if (failure === 'length') return lengthMessage(schema);
  if (failure === 'items') return itemsMessage(schema, Array.isArray(value) ? value.length : 0);
  return $localize`Invalid value`;
}

function rangeMessage(schema: JsonSchema): string {
  const lower = lowerLimit(schema);
  const upper = upperLimit(schema);
  if (lower && upper) return $localize`Must be ${lower}:lower: and ${upper}:upper:`;
  return $localize`Must be ${lower || upper}:limit:`;
}

function lowerLimit({ minimum, exclusiveMinimum }: JsonSchema): string {
  if (minimum !== undefined) return `>= ${minimum}`;
  return exclusiveMinimum === undefined ? '' : `> ${exclusiveMinimum}`;
}

function upperLimit({ maximum, exclusiveMaximum }: JsonSchema): string {
  if (maximum !== undefined) return `<= ${maximum}`;
  return exclusiveMaximum === undefined ? '' : `< ${exclusiveMaximum}`;
}

function lengthMessage({ minLength, maxLength }: JsonSchema): string {
  if (minLength === undefined) return $localize`Length must be < ${(maxLength ?? 0) + 1}:limit:`;
  if (maxLength === undefined) return $localize`Length must be > ${minLength - 1}:limit:`;
  return $localize`Length must be between ${minLength}:least: and ${maxLength}:most:`;
}

function itemsMessage({ minItems = 0, maxItems = 0 }: JsonSchema, count: number): string {
  if (count < minItems)
    return minItems === 1 ? $localize`At least 1 item` : $localize`At least ${minItems}:count: items`;
  return maxItems === 1 ? $localize`At most 1 item` : $localize`At most ${maxItems}:count: items`;
}
