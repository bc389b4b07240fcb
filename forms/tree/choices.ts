import { linkedSignal, untracked } from '@angular/core';
import { isValid } from '../schema/is-valid.ts';
import type { JsonSchema } from '../schema/json-schema.ts';
import type { Choices } from '../schema/settled.ts';
import type { CreateProperty, DynamicPropertyInternal } from './property.ts';
import { schemaTexts } from './texts.ts';

/** Fields to choose among the alternatives of a schema. They look like other fields, but are no part of the value. */
export class ChoiceFields {
  private readonly property: DynamicPropertyInternal;
  /** The schema before any alternative is chosen. */
  private readonly schema: () => JsonSchema;

  /**
   * The index of the chosen alternative. Until the user chooses, and when the number of alternatives changes, it is the
   * first one that the value fits.
   */
  private readonly oneOf = linkedSignal({
    source: () => this.schema().oneOf?.length,
    computation: () => {
      const index = this.fitting('oneOf').indexOf(true);
      return index < 0 ? null : index;
    },
  });
  /** Whether each alternative is chosen. Until the user chooses, those that the value fits are chosen. */
  private readonly anyOf = linkedSignal({
    source: () => this.schema().anyOf?.length,
    computation: () => this.fitting('anyOf'),
  });
  private readonly oneOfField: DynamicPropertyInternal;
  private readonly anyOfField: DynamicPropertyInternal;

  constructor(property: DynamicPropertyInternal, schema: () => JsonSchema, createMember: CreateProperty) {
    this.property = property;
    this.schema = schema;
    this.oneOfField = createMember({
      key: () => '_oneOfSelection_',
      binding: { value: this.oneOf, set: (index) => this.oneOf.set((index as number | undefined) ?? null) },
      schema: () => this.oneOfSchema(),
    });
    this.anyOfField = createMember({
      key: () => '_anyOfSelection_',
      binding: {
        value: this.anyOf,
        set: (chosen) =>
          this.anyOf.update((before) => before.map((_, index) => (chosen as boolean[] | undefined)?.[index] === true)),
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
    return { type: 'integer', title: oneOfTitle, enum: names.map((_, index) => index), _ext_ };
  }
  private anyOfSchema(): JsonSchema {
    const { anyOfTitle = $localize`Select All That Apply`, anyOfValues } = this.texts();
    const prefixItems = this.names('anyOf', anyOfValues).map((title) => ({ type: 'boolean', title }));
    return { type: 'array', title: anyOfTitle, prefixItems, minItems: prefixItems.length };
  }

  private texts = () => schemaTexts(this.schema(), this.property.options.localeId);
  private names = (keyword: 'oneOf' | 'anyOf', given: readonly string[] = []) =>
    (this.schema()[keyword] ?? []).map((_, index) => given[index] ?? $localize`Option ${index + 1}:number:`);
}
