import { booleanAttribute, Component, input } from '@angular/core';
import { MatProgressBarModule } from '@angular/material/progress-bar';

/** A thin progress bar. It always takes up its space, but appears only when the work lasts longer than 0.3 s. */
@Component({
  selector: 'kit-busy-bar',
  imports: [MatProgressBarModule],
  template: `
    @let percent = progress();
    <mat-progress-bar
      i18n-aria-label
      aria-label="Progress"
      [mode]="percent === undefined ? 'indeterminate' : 'determinate'"
      [value]="percent ?? 0"
      [attr.aria-hidden]="!busy()"
    />
  `,
  host: { '[class.busy]': 'busy()' },
  styles: `
    :host {
      display: block;
      opacity: 0;
      transition: opacity 0.5s linear 0.3s;
      pointer-events: none;
    }
    :host(.busy) {
      opacity: 1;
    }
    :host(:not(.busy)) mat-progress-bar {
      visibility: hidden;
      transition: visibility 0s 0.8s;
    }
  `,
})
export class BusyBarComponent {
  readonly busy = input(false, { transform: booleanAttribute });
  /** In percent. When absent, the bar moves without showing how much is done. */
  readonly progress = input<number>();
}
