import { computed, linkedSignal } from '@angular/core';
import { isRecord } from '#kit/values/is-record';
import { type JsonSchema, primaryType, schemaOf } from '../schema/json-schema.ts';
import type { CreateProperty, DynamicPropertyInternal } from './property.ts';

/** Returns the schemas for the first positions of a list, if these have their own. Entries there can't be moved. */
const fixedItems = ({ items, prefixItems = [] }: JsonSchema) => (Array.isArray(items) ? items : prefixItems);

/** Returns the schema of the entry at an index, or undefined when the list can't have an entry there. */
function itemSchema(schema: JsonSchema, index: number): JsonSchema | undefined {
  const fixed = fixedItems(schema);
  return index < fixed.length ? schemaOf(fixed[index]) : [schema.items, schema.additionalItems].find(isRecord);
}

function newItem(schema: JsonSchema): unknown {
  if (schema.default !== undefined) return schema.default;
  const type = primaryType(schema);
  if (type === 'object') return {};
  return type === 'array' ? [] : null;
}

/**
 * The entries of a list. Each has an identifier that moves with it, so its field keeps the focus and the typed text.
 */
export class ListItems {
  private readonly list: DynamicPropertyInternal;
  private readonly createMember: CreateProperty;
  private readonly itemsById = new Map<number, DynamicPropertyInternal>();
  private lastId = 0;
  private readonly ids = linkedSignal<number, readonly number[]>({
    source: () => this.values().length,
    computation: (length, before) => Array.from({ length }, (_, index) => before?.value[index] ?? this.newId()),
  });
  private readonly indexes = computed(() => new Map(this.ids().map((id, index) => [id, index])));
  readonly all = computed(() => this.ids().map((id) => this.itemOf(id)));

  constructor(list: DynamicPropertyInternal, createMember: CreateProperty) {
    this.list = list;
    this.createMember = createMember;
  }

  private values(): readonly unknown[] {
    const list = this.list.value();
    return Array.isArray(list) ? list : [];
  }

  private newId(): number {
    this.lastId++;
    return this.lastId;
  }

  private itemOf(id: number): DynamicPropertyInternal {
    const known = this.itemsById.get(id);
    if (known) return known;
    const index = () => this.indexes().get(id);
    const schema = () => itemSchema(this.list.schema(), index() ?? 0) ?? {};
    const item = this.createMember({ key: index, schema, isRequired: () => true });
    this.itemsById.set(id, item);
    return item;
  }

  private indexOf = (item: DynamicPropertyInternal) => Number(item.key());
  private isFixed = (index: number) => index < fixedItems(this.list.schema()).length;

  canAdd(): boolean {
    const schema = this.list.schema();
    const count = this.values().length;
    return itemSchema(schema, count) !== undefined && (this.isFixed(count) || count < (schema.maxItems ?? Infinity));
  }
  /** An entry with a schema of its own can be removed only at the end: the next entry would get its schema. */
  canRemove(item: DynamicPropertyInternal): boolean {
    const index = this.indexOf(item);
    const count = this.values().length;
    return !this.isFixed(index) || (index === count - 1 && count > (this.list.schema().minItems ?? 0));
  }
  canMove(item: DynamicPropertyInternal, target: number): boolean {
    return target >= 0 && target < this.values().length && !this.isFixed(this.indexOf(item)) && !this.isFixed(target);
  }

  add(value?: unknown): void {
    const index = this.values().length;
    const schema = itemSchema(this.list.schema(), index);
    if (!schema) throw new Error(`Unable to find schema for array item at index ${index}`);
    this.list.setValue([...this.values(), value ?? newItem(schema)]);
  }
  remove(item: DynamicPropertyInternal): void {
    const index = this.indexOf(item);
    this.change((entries) => entries.toSpliced(index, 1));
  }
  /** Moves an entry to an index, or to the nearest end when the index is outside the list. */
  move(item: DynamicPropertyInternal, target: number): void {
    const from = this.indexOf(item);
    const to = Math.max(0, Math.min(target, this.values().length - 1));
    this.change((entries) => entries.toSpliced(from, 1).toSpliced(to, 0, entries[from]!));
  }

  private change(edit: <Entry>(entries: readonly Entry[]) => Entry[]): void {
    this.ids.update(edit);
    this.list.setValue(edit(this.values()));
  }
}
