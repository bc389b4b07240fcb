import { afterRenderEffect, Component, computed, ElementRef, input, output, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { DialogHeadingDirective } from '#kit/dialog/dialog-heading.directive';
import { ErrorLineComponent } from '#kit/notice/error-line.component';

export interface Counter {
  readonly text: string;
  readonly count: number;
  readonly sign: 'pass' | 'marginal' | 'fail';
}

/**
 * The frame of dialogs that start to work on many files or results as soon as they open. They show the progress, and
 * stay open until the user closes them. Their content lists what went wrong.
 */
@Component({
  selector: 'app-run-dialog',
  imports: [DialogHeadingDirective, ErrorLineComponent, MatButtonModule, MatDialogModule, MatProgressBarModule],
  templateUrl: './run-dialog.component.html',
  styleUrl: './run-dialog.component.scss',
})
export class RunDialogComponent {
  readonly heading = input.required<string>();
  readonly done = input.required<number>();
  readonly total = input.required<number>();
  readonly counters = input.required<readonly Counter[]>();
  readonly status = input.required<string>();
  /** "failed" when the whole run failed; "idle" when there was nothing to do. */
  readonly state = input.required<'running' | 'done' | 'failed' | 'idle'>();
  /** Progress in percent. When absent, the bar shows `done` of `total`. */
  readonly percent = input<number>();
  readonly cancelButton = input<'enabled' | 'disabled' | 'hidden'>('enabled');
  readonly closeText = input($localize`Ok`);
  /** Whether a question is open above this dialog. The question then keeps the focus. */
  readonly isAsking = input(false);
  readonly cancelled = output<void>();
  readonly closed = output<void>();

  protected readonly shownPercent = computed(
    () => this.percent() ?? Math.round((100 * this.done()) / (this.total() || 1)),
  );
  private readonly cancel = viewChild<string, ElementRef<HTMLElement>>('cancel', { read: ElementRef });
  private readonly close = viewChild.required<string, ElementRef<HTMLElement>>('close', { read: ElementRef });

  constructor() {
    // Enter must neither cancel the work while it runs, nor press a button here while a question is open.
    afterRenderEffect(() => {
      const buttons = { running: undefined, done: this.close(), failed: this.close(), idle: this.cancel() };
      const button = buttons[this.state()];
      if (!this.isAsking()) button?.nativeElement.focus();
    });
  }
}
