import { Component, signal } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { rehydrateCdmFor1_8, type CDM } from '#cdm';
import { chartState } from '../../../src/app/trace/chart-state.ts';
import { LineChartComponent } from '../../../src/app/trace/line-chart.component.ts';
import { ProjectsService } from '../../../src/app/state/projects.service.ts';

const document = signal<CDM | undefined>(undefined);

/** A page with only the trace chart, for `traces.ts` to measure. */
@Component({
  selector: 'app-root',
  imports: [LineChartComponent],
  template: `@if (document()) {
    <app-line-chart [chart]="chart" />
  }`,
  styles: `
    :host {
      display: block;
      height: 100vh;
    }
  `,
})
class TracePage {
  protected readonly document = document;
  protected readonly chart = chartState(document as () => CDM);
}

/** Shows a stored document as the host sends it. Returns the milliseconds until its traces are on the screen. */
async function show(name: string) {
  const stored = await (await fetch(`${name}.json`)).text();
  const start = performance.now();
  document.set({ ...rehydrateCdmFor1_8(JSON.parse(stored) as CDM), _docId: `${name} ${start}` });
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  return performance.now() - start;
}

/** Starts to count frames. Call the function that it returns to end, and to get the frames per second. */
function countFrames() {
  const start = performance.now();
  let frames = 0;
  let counting = true;
  const count = () => {
    frames++;
    if (counting) requestAnimationFrame(count);
  };
  requestAnimationFrame(count);
  return function framesPerSecond() {
    counting = false;
    return (1000 * frames) / (performance.now() - start);
  };
}

Object.assign(globalThis, { show, countFrames });
const projects = { getDistanceUnits: signal('km') };
await bootstrapApplication(TracePage, { providers: [{ provide: ProjectsService, useValue: projects }] });
