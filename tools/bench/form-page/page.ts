import { Component, signal } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { ConfigOutlineComponent } from '../../../src/app/configuration/config-outline.component.ts';
import type { TestConfigSchemaFile } from '../../../src/app/configuration/sections/schema-file.ts';

const shown = signal<{ file: TestConfigSchemaFile; configuration: unknown } | undefined>(undefined);

/** A page with only the settings of a job's test, for `forms.ts` to measure. */
@Component({
  selector: 'app-root',
  imports: [ConfigOutlineComponent],
  template: `@if (shown(); as shown) {
    <app-config-outline [file]="shown.file" [configuration]="shown.configuration" />
  }`,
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
}

const frame = () => new Promise(requestAnimationFrame);

/** Shows settings, and returns the milliseconds until they are on the screen. */
async function show(file: TestConfigSchemaFile, configuration: unknown) {
  shown.set(undefined);
  await frame();
  const start = performance.now();
  shown.set({ file, configuration });
  while (!document.querySelector('orvenna-outline-value')) await frame();
  await frame();
  return performance.now() - start;
}

Object.assign(globalThis, { show });
await bootstrapApplication(FormPage);
