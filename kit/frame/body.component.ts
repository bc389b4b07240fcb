import { Component } from '@angular/core';
import { OrvennaAppBodyContentComponent } from './body-content.component.ts';

/** Lays out a page in up to five regions. Content without a `location` fills the centre. */
@Component({
  selector: 'orvenna-app-body',
  imports: [OrvennaAppBodyContentComponent],
  template: `
    <div class="app-body-top"><ng-content select="orvenna-app-body-content[location=top]" /></div>
    <div class="app-body-middle">
      <div class="app-body-left"><ng-content select="orvenna-app-body-content[location=left]" /></div>
      <div class="app-body-center">
        <ng-content select="orvenna-app-body-content[location=center]" />
        <orvenna-app-body-content class="default-body-content"><ng-content /></orvenna-app-body-content>
      </div>
      <div class="app-body-right"><ng-content select="orvenna-app-body-content[location=right]" /></div>
    </div>
    <div class="app-body-bottom"><ng-content select="orvenna-app-body-content[location=bottom]" /></div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-rows: auto minmax(0, 1fr) auto;
      height: 100%;
      overflow: hidden;
    }
    .app-body-middle {
      display: grid;
      grid-template: minmax(0, 1fr) / auto minmax(0, 1fr) auto;
      min-height: 0;
    }
    .app-body-middle > * {
      display: flex;
      overflow: hidden;
    }
    .app-body-left,
    .app-body-right {
      white-space: nowrap;
    }
  `,
})
export class OrvennaAppBodyComponent {}
