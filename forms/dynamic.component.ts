import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, effect, inject, input, linkedSignal, LOCALE_ID, output, untracked } from '@angular/core';
import type { PropertyValidationError } from './tree/messages.ts';
import type { DynamicOptions, DynamicValueChange } from './tree/options.ts';
import { rootProperty } from './tree/root.ts';

/**
 * A form for a value with a JSON schema. The template that the host passes in the options draws it:
 * `<ng-template #form let-root><orvenna-dynamic-form [prop]="root" /></ng-template>`
 */
@Component({
  selector: 'orvenna-dynamic',
  imports: [NgTemplateOutlet],
  template: `
    @if (context(); as context) {
      <ng-container *ngTemplateOutlet="template() ?? null; context: context" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class DynamicComponent {
  readonly options = input<DynamicOptions>();
  readonly valueChange = output<DynamicValueChange>();
  readonly validationErrors = output<readonly PropertyValidationError[]>();

  private readonly localeId = inject(LOCALE_ID);
  /** Hosts pass a new record whenever they refresh. If its content is the same, the form stays as it is. */
  private readonly currentOptions = computed(() => this.options(), { equal: sameContent });
  private readonly root = lastDefined(() => {
    const { localeId = this.localeId, ...options } = this.currentOptions() ?? {};
    return rootProperty({ ...options, localeId });
  });
  protected readonly template = lastDefined(() => this.currentOptions()?.propertyTemplate);
  protected readonly context = computed(() => {
    const $implicit = this.root();
    return $implicit && { $implicit };
  });

  private readonly formValue = computed(
    () => {
      const root = this.root();
      return root && { value: root.output() };
    },
    { equal: sameContent },
  );
  private readonly errors = computed(() => this.root()?.validationErrors(), { equal: sameContent });

  constructor() {
    let reported: { readonly value: unknown } | undefined;
    effect(() => {
      const current = this.formValue();
      if (!current) return;
      const change = { ...(reported && { previousValue: reported.value }), value: current.value ?? {} };
      reported = current;
      untracked(() => this.valueChange.emit(change));
    });
    effect(() => {
      const errors = this.errors();
      if (errors) untracked(() => this.validationErrors.emit(errors));
    });
  }
}

/** Keeps the last value while the source returns undefined. */
const lastDefined = <Value>(source: () => Value | undefined) =>
  linkedSignal<Value | undefined, Value | undefined>({
    source,
    computation: (value, before) => value ?? before?.value,
  }).asReadonly();

/** Compares records and lists by their content, and all else by identity. */
function sameContent(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true;
  if (!isPlain(one) || !isPlain(other) || Array.isArray(one) !== Array.isArray(other)) return false;
  const entries = Object.entries(one);
  return (
    entries.length === Object.keys(other).length &&
    entries.every(([key, value]) => Object.hasOwn(other, key) && sameContent(value, other[key]))
  );
}

const isPlain = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' &&
  value !== null &&
  [Object.prototype, Array.prototype].includes(Object.getPrototypeOf(value));
