import { Component, signal } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { DynamicComponent } from '../../../forms/dynamic.component.ts';
import { FormComponent } from '../../../forms/form/form.component.ts';
import type { JsonSchema } from '../../../forms/schema/json-schema.ts';

const shown = signal<{ schema: JsonSchema; value: unknown } | undefined>(undefined);
let handedOut = 0;

/** Nothing but a form, for `forms.ts` to measure. */
@Component({
  selector: 'app-root',
  imports: [DynamicComponent, FormComponent],
  template: `
    @if (shown(); as shown) {
      <orvenna-dynamic
        [options]="{ schema: shown.schema, value: shown.value, propertyTemplate: form }"
        (valueChange)="count()"
      />
    }
    <ng-template #form let-root><orvenna-dynamic-form [prop]="root" /></ng-template>
  `,
  styles: `
    :host {
      display: block;
      height: 100vh;
      overflow: auto;
    }
  `,
})
class FormPage {
  protected readonly shown = shown;
  protected readonly count = () => handedOut++;
}

const frame = () => new Promise(requestAnimationFrame);

/** Milliseconds until a form with these values stands on screen. */
async function show(schema: JsonSchema, value: unknown) {
  shown.set(undefined);
  await frame();
  const start = performance.now();
  shown.set({ schema, value });
  while (!document.querySelector('input')) await frame();
  await frame();
  return performance.now() - start;
}

/** Milliseconds from a key press until the whole value has been checked and handed out. */
async function edit(text: string) {
  const field = document.querySelector('input')!;
  const before = handedOut;
  const start = performance.now();
  field.value = text;
  field.dispatchEvent(new Event('input'));
  while (handedOut === before) await new Promise((resolve) => setTimeout(resolve));
  return performance.now() - start;
}

Object.assign(globalThis, { show, edit });
await bootstrapApplication(FormPage);
