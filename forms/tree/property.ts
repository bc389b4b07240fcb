import { computed, type Signal } from '@angular/core';
import { effectiveSchema } from '../schema/effective.ts';
import { isNullable, type JsonSchema, primaryType, type SchemaExtensions } from '../schema/json-schema.ts';
import { settledSchema } from '../schema/settled.ts';
import { ChoiceFields } from './choices.ts';
import { coerce, isEmptyDeep } from './coerce.ts';
import { displayedProperties } from './displayed.ts';
import { ListItems } from './list-items.ts';
import { errorsOf, type PropertyValidationError } from './messages.ts';
import type { FormOptions } from './options.ts';
import { outputOf } from './output.ts';
import { RecordMembers } from './record-members.ts';
import { schemaTexts, titleOf, valueText } from './texts.ts';
import { type Key, memberBinding, type ValueBinding } from './value-binding.ts';

/** What a parent passes on when it creates a property. */
export interface PropertyDefinition {
  key(): Key | undefined;
  schema(): JsonSchema;
  isRequired?(): boolean;
  /** How to reach the value, if it is not a member of the parent's value. */
  readonly binding?: ValueBinding;
}
export type CreateProperty = (definition: PropertyDefinition) => DynamicPropertyInternal;

/** A single value, a record or a list. It is created once, and stays when conditions change its schema. */
export class DynamicPropertyInternal {
  readonly options: FormOptions;
  readonly parentProperty?: DynamicPropertyInternal;
  readonly value: Signal<unknown>;
  private readonly definition: PropertyDefinition;
  private readonly binding: ValueBinding;

  constructor(options: FormOptions, definition: PropertyDefinition, parent?: DynamicPropertyInternal) {
    this.options = options;
    this.definition = definition;
    this.parentProperty = parent;
    this.binding = definition.binding ?? memberBinding(parent!, () => definition.key());
    this.value = this.binding.value;
  }

  private readonly createMember: CreateProperty = (definition) =>
    new DynamicPropertyInternal(this.options, definition, this);
  private readonly schemaBeforeChoices = () => effectiveSchema(this.definition.schema(), this.value());
  private readonly choices = once(() => new ChoiceFields(this, this.schemaBeforeChoices, this.createMember));
  private readonly record = once(() => new RecordMembers(this, this.createMember));
  private readonly items = once(() => new ListItems(this, this.createMember));

  /** The schema that applies to the present value. */
  readonly schema = computed((): JsonSchema => {
    const schema = this.schemaBeforeChoices();
    if (!['object', 'array'].includes(primaryType(schema) ?? '')) return schema;
    const hasChoice = schema.oneOf?.length || schema.anyOf?.length;
    return settledSchema(this.definition.schema(), this.value(), hasChoice ? this.choices().chosen() : undefined);
  });
  readonly members = computed((): readonly DynamicPropertyInternal[] => {
    if (this.isArray()) return this.items().all();
    return this.type() === 'object' ? this.record().all() : [];
  });
  /** The properties that get a row inside this one: choices first, then members. */
  readonly childProps = computed((): readonly DynamicPropertyInternal[] =>
    displayedProperties(this, this.choicesAndMembers()),
  );

  readonly output = computed((): unknown => outputOf(this));
  /** The errors of this property and of everything inside. */
  readonly validationErrors = computed((): readonly PropertyValidationError[] => [
    ...errorsOf(this),
    ...this.members().flatMap((member) => member.validationErrors()),
  ]);

  key(): Key | undefined {
    return this.definition.key();
  }
  type(): string | undefined {
    return primaryType(this.schema());
  }
  isArray(): boolean {
    return this.type() === 'array';
  }
  isContainer(): boolean {
    return this.isArray() || this.type() === 'object';
  }
  isArrayItem(): boolean {
    return this.parentProperty?.isArray() ?? false;
  }
  isRoot(): boolean {
    return !this.parentProperty;
  }
  required(): boolean {
    return this.definition.isRequired?.() ?? false;
  }
  readonly(): boolean {
    return this.schema().readOnly === true || (this.parentProperty?.readonly() ?? false);
  }
  extensions(): SchemaExtensions {
    return this.schema()._ext_ ?? {};
  }
  /** The control that the schema asks for, if this is a text or number. */
  control(): string | undefined {
    return this.extensions().uiControl?.string?.toLowerCase();
  }
  title(): string {
    return titleOf(this.schema(), this.key(), this.options.localeId);
  }
  description(): string | undefined {
    return schemaTexts(this.schema(), this.options.localeId).description ?? this.schema().description;
  }

  /** Returns a single value as users read it. */
  displayValue(value: unknown): string {
    return valueText(this.schema(), value, this.options.localeId);
  }

  /** The path in the schema: `a.list.name`. */
  keyPath(): string {
    const parentPath = this.parentProperty?.keyPath();
    return typeof this.key() === 'number' ? (parentPath ?? '') : [parentPath, this.key()].filter(Boolean).join('.');
  }
  /** The path in the value: `a.list[2].name`. */
  indexedKeyPath(): string {
    const parentPath = this.parentProperty?.indexedKeyPath() ?? '';
    const key = this.key();
    return typeof key === 'number' ? `${parentPath}[${key}]` : [parentPath, key].filter(Boolean).join('.');
  }
  /** The titles from the top of the form down to this property. Entries of a list have their number instead. */
  titlePath(): readonly string[] {
    if (!this.parentProperty) return [];
    const key = this.key();
    return [...this.parentProperty.titlePath(), typeof key === 'number' ? String(key + 1) : this.title()];
  }

  hasValue(): boolean {
    return !isEmptyDeep(this.output());
  }
  /** Stores a value in the type of the schema. An empty record or list is removed, unless it is required. */
  setValue(value: unknown): void {
    const isEmptied =
      typeof value === 'object' && value && !Object.keys(value).length && !this.required() && !this.isRoot();
    this.binding.set(isEmptied ? undefined : coerce(this.schema(), value));
  }
  /** Clears the value with everything inside. A certificate is cleared together with its private key. */
  clearValue(): void {
    if (this.type() === 'object') this.choicesAndMembers().forEach((member) => member.clearValue());
    else if (this.isArray()) this.setValue([]);
    else this.binding.set(isNullable(this.schema()) || this.isArrayItem() ? null : undefined);
    this.privateKey()?.clearValue();
  }

  private choicesAndMembers(): readonly DynamicPropertyInternal[] {
    const { oneOf, anyOf } = this.schema();
    const hasChoice = this.isContainer() && (oneOf?.length || anyOf?.length);
    return [...(hasChoice ? this.choices().fields() : []), ...this.members()];
  }

  // only for lists
  canAddItem(): boolean {
    return this.items().canAdd();
  }
  /** Adds an entry at the end. Without a value it gets the default of the schema. */
  addItem(value?: unknown): void {
    this.items().add(value);
  }

  // only for entries of a list
  canRemove(): boolean {
    return this.parentProperty!.items().canRemove(this);
  }
  remove(): void {
    this.parentProperty!.items().remove(this);
  }
  canMove(target: number): boolean {
    return this.parentProperty!.items().canMove(this, target);
  }
  move(target: number): void {
    this.parentProperty!.items().move(this, target);
  }

  /** Returns the property with the private key of this certificate. Both are members of the same record. */
  privateKey(): DynamicPropertyInternal | undefined {
    if (this.control() !== 'pem') return undefined;
    return this.parentProperty
      ?.members()
      .find((member) => member.control() === 'pemkey' && member.extensions().uiControl?.keyFor === String(this.key()));
  }
}

/** Returns a function that creates a value when it is first called, and later returns the same. */
function once<Value>(create: () => Value): () => Value {
  let value: Value | undefined;
  return () => {
    value ??= create();
    return value;
  };
}
