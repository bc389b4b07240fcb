import { linkedSignal, untracked } from '@angular/core';
import { isValid } from '../schema/is-valid.ts';
import type { JsonSchema } from '../schema/json-schema.ts';
import type { Choices } from '../schema/settled.ts';
import type { DynamicPropertyInternal, MakeProperty } from './property.ts';
import { schemaTexts } from './texts.ts';

/** Lets the user choose among the alternatives of a schema. Its fields look like all others, but are no part of the value. */
export class ChoiceFields {
  private readonly property: DynamicPropertyInternal;
  /** Before any choice. */
  private readonly schema: () => JsonSchema;

  /** At first the alternatives that the value fits. They stay while there are as many. */
  private readonly oneOf = linkedSignal({
    source: () => this.schema().oneOf?.length,
    computation: () => {
      const place = this.fitting('oneOf').indexOf(true);
      return place < 0 ? null : place;
    },
  });
  private readonly anyOf = linkedSignal({
    source: () => this.schema().anyOf?.length,
    computation: () => this.fitting('anyOf'),
  });
  private readonly oneOfField: DynamicPropertyInternal;
  private readonly anyOfField: DynamicPropertyInternal;

  constructor(property: DynamicPropertyInternal, schema: () => JsonSchema, make: MakeProperty) {
    this.property = property;
    this.schema = schema;
    this.oneOfField = make({
      key: () => '_oneOfSelection_',
      place: { value: this.oneOf, set: (place) => this.oneOf.set((place as number | undefined) ?? null) },
      schema: () => this.oneOfSchema(),
    });
    this.anyOfField = make({
      key: () => '_anyOfSelection_',
      place: {
        value: this.anyOf,
        set: (chosen) =>
          this.anyOf.update((before) => before.map((_, place) => (chosen as boolean[] | undefined)?.[place] === true)),
      },
      schema: () => this.anyOfSchema(),
    });
  }

  chosen = (): Choices => ({ oneOf: this.oneOf(), anyOf: this.anyOf() });

  fields(): readonly DynamicPropertyInternal[] {
    const { oneOf, anyOf } = this.schema();
    return [...(oneOf?.length ? [this.oneOfField] : []), ...(anyOf?.length ? [this.anyOfField] : [])];
  }

  private fitting(keyword: 'oneOf' | 'anyOf'): readonly boolean[] {
    return untracked(() => {
      const value = this.property.value();
      const isEmpty = typeof value !== 'object' || value === null || !Object.keys(value).length;
      return (this.schema()[keyword] ?? []).map((alternative) => !isEmpty && isValid(alternative, value));
    });
  }

  private oneOfSchema(): JsonSchema {
    const { oneOfTitle = $localize`Select One`, oneOfValues } = this.texts();
    const names = this.names('oneOf', oneOfValues);
    const _ext_ = { localize: { def: { enum: names } } };
    return { type: 'integer', title: oneOfTitle, enum: names.map((_, place) => place), _ext_ };
  }
  private anyOfSchema(): JsonSchema {
    const { anyOfTitle = $localize`Select All That Apply`, anyOfValues } = this.texts();
    const prefixItems = this.names('anyOf', anyOfValues).map((title) => ({ type: 'boolean', title }));
    return { type: 'array', title: anyOfTitle, prefixItems, minItems: prefixItems.length };
  }

  private texts = () => schemaTexts(this.schema(), this.property.options.localeId);
  private names = (keyword: 'oneOf' | 'anyOf', given: readonly string[] = []) =>
    (this.schema()[keyword] ?? []).map((_, place) => given[place] ?? $localize`Option ${place + 1}:number:`);
}
