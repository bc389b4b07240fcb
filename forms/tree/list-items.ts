import { computed, linkedSignal } from '@angular/core';
import { isRecord } from '#kit/values/is-record';
import { type JsonSchema, primaryType, schemaOf } from '../schema/json-schema.ts';
import type { DynamicPropertyInternal, MakeProperty } from './property.ts';

/** Its leading entries may have schemas of their own. They never move. */
const fixedItems = ({ items, prefixItems = [] }: JsonSchema) => (Array.isArray(items) ? items : prefixItems);

/** Nothing where the list must end. */
function itemSchema(schema: JsonSchema, index: number): JsonSchema | undefined {
  const fixed = fixedItems(schema);
  return index < fixed.length ? schemaOf(fixed[index]) : [schema.items, schema.additionalItems].find(isRecord);
}

function newItem(schema: JsonSchema): unknown {
  if (schema.default !== undefined) return schema.default;
  const type = primaryType(schema);
  return type === 'object' ? {} : type === 'array' ? [] : null;
}

/** The entries of a list. Each has an identity that moves with it, so that its field keeps the focus and what is typed. */
export class ListItems {
  private readonly list: DynamicPropertyInternal;
  private readonly make: MakeProperty;
  private readonly made = new Map<number, DynamicPropertyInternal>();
  private lastId = 0;
  private readonly ids = linkedSignal<number, readonly number[]>({
    source: () => this.values().length,
    computation: (length, before) => Array.from({ length }, (_, place) => before?.value[place] ?? ++this.lastId),
  });
  private readonly places = computed(() => new Map(this.ids().map((id, place) => [id, place])));
  readonly all = computed(() => this.ids().map((id) => this.itemOf(id)));

  constructor(list: DynamicPropertyInternal, make: MakeProperty) {
    this.list = list;
    this.make = make;
  }

  private values(): readonly unknown[] {
    const list = this.list.value();
    return Array.isArray(list) ? list : [];
  }

  private itemOf(id: number): DynamicPropertyInternal {
    const place = () => this.places().get(id);
    const item =
      this.made.get(id) ??
      this.make({
        key: place,
        schema: () => itemSchema(this.list.schema(), place() ?? 0) ?? {},
        isRequired: () => true,
      });
    this.made.set(id, item);
    return item;
  }

  private placeOf = (item: DynamicPropertyInternal) => Number(item.key());
  private isFixed = (place: number) => place < fixedItems(this.list.schema()).length;

  canAdd(): boolean {
    const [schema, count] = [this.list.schema(), this.values().length];
    return itemSchema(schema, count) !== undefined && (this.isFixed(count) || count < (schema.maxItems ?? Infinity));
  }
  /** A fixed entry only from the end: those behind it would get its schema. */
  canRemove(item: DynamicPropertyInternal): boolean {
    const [place, count] = [this.placeOf(item), this.values().length];
    return !this.isFixed(place) || (place === count - 1 && count > (this.list.schema().minItems ?? 0));
  }
  canMove(item: DynamicPropertyInternal, target: number): boolean {
    return target >= 0 && target < this.values().length && !this.isFixed(this.placeOf(item)) && !this.isFixed(target);
  }

  add(value?: unknown): void {
    const place = this.values().length;
    const schema = itemSchema(this.list.schema(), place);
    if (!schema) throw new Error(`Unable to find schema for array item at index ${place}`);
    this.list.setValue([...this.values(), value ?? newItem(schema)]);
  }
  remove(item: DynamicPropertyInternal): void {
    const place = this.placeOf(item);
    this.change((entries) => entries.toSpliced(place, 1));
  }
  /** To the nearest end when the target lies outside. */
  move(item: DynamicPropertyInternal, target: number): void {
    const [from, to] = [this.placeOf(item), Math.max(0, Math.min(target, this.values().length - 1))];
    this.change((entries) => entries.toSpliced(from, 1).toSpliced(to, 0, entries[from]!));
  }

  private change(edit: <Entry>(entries: readonly Entry[]) => Entry[]): void {
    this.ids.update(edit);
    this.list.setValue(edit(this.values()));
  }
}
