import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { EmptyStateComponent } from '#kit/notice/empty-state.component';

/** Stands where a page is still to come. */
@Component({
  selector: 'app-coming-page',
  imports: [EmptyStateComponent, RouterLink],
  template: `
    <kit-empty-state [heading]="heading()">
      <span i18n>This page is not available yet.</span>
      <a routerLink="/projects" i18n>Go to your projects</a>
    </kit-empty-state>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
      background: var(--lum-surface);
    }
    a {
      color: var(--lum-accent);
    }
  `,
})
export class ComingPageComponent {
  readonly heading = input.required<string>();
}
