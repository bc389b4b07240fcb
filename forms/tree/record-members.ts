/*
 * Builds the member properties of a record from its present schema, and for a schema in
 * `additionalProperties` also from its value. `keys` collects the names, `memberAt` finds or
 * creates a property for each, and `all` filters and orders them, with the list for pattern
 * properties last. Properties are kept by name, so they outlive changes of the schema.
 */
import { computed } from '@angular/core';
import { isRecord } from '#kit/values/is-record';
import { type JsonSchema, schemaOf } from '../schema/json-schema.ts';
import { isIncluded } from './displayed.ts';
import { patternMembers } from './pattern-members.ts';
import type { CreateProperty, DynamicPropertyInternal } from './property.ts';

/** The members of a record: single values first, then records and lists. Each is created once and kept. */
export class RecordMembers {
  private readonly record: DynamicPropertyInternal;
  private readonly createMember: CreateProperty;
  private readonly membersByKey = new Map<string, DynamicPropertyInternal>();
  private patternList?: DynamicPropertyInternal;

  /** The names in `properties`. If `additionalProperties` is a schema, also the names of all members of the value. */
  private readonly keys = computed(() => {
    const { properties = {}, additionalProperties } = this.record.schema();
    // With `additionalProperties: true` this stays undefined, so undeclared members get no
    // property of their own.
    const value = isRecord(additionalProperties) ? this.record.value() : undefined;
    return [...new Set([...Object.keys(properties), ...Object.keys(isRecord(value) ? value : {})])];
  });
  readonly all = computed(() => {
    const included = this.keys()
      .map((key) => this.memberAt(key))
      .filter((member) => isIncluded(member.keyPath(), this.record.options.includePaths));
    const { single = [], others = [] } = Object.groupBy(included, (member) =>
      member.isContainer() ? 'others' : 'single',
    );
    if (!Object.keys(this.record.schema().patternProperties ?? {}).length) return [...single, ...others];
    this.patternList ??= patternMembers(this.record, this.createMember);
    return [...single, ...others, this.patternList];
  });

  constructor(record: DynamicPropertyInternal, createMember: CreateProperty) {
    this.record = record;
    this.createMember = createMember;
  }

  private memberAt(key: string): DynamicPropertyInternal {
    const schema = (): JsonSchema => {
      const { properties = {}, additionalProperties } = this.record.schema();
      // Looked up at each call, because a kept member must follow conditions that change the
      // record's schema. `hasOwn` stops a name such as `constructor` from finding an inherited
      // value.
      return schemaOf(Object.hasOwn(properties, key) ? properties[key] : additionalProperties);
    };
    const isRequired = () => this.record.schema().required?.includes(key) ?? false;
    // A name that leaves `keys` stays in the map, so it gets the same property when it comes back.
    const member = this.membersByKey.get(key) ?? this.createMember({ key: () => key, schema, isRequired });
    this.membersByKey.set(key, member);
    return member;
  }
}
