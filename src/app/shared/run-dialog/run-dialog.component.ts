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
 * The frame of dialogs that do something to many files or results as soon as they open: they count while the work runs,
 * and wait for the user at its end. What didn't go well is listed inside.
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
  /** "failed" when nothing came of it; "idle" when there was nothing to begin with. */
  readonly state = input.required<'running' | 'done' | 'failed' | 'idle'>();
  /** Without it the bar shows how many of the total are done. */
  readonly percent = input<number>();
  readonly cancelButton = input<'enabled' | 'disabled' | 'hidden'>('enabled');
  readonly closeText = input($localize`Ok`);
  /** A question stands above the dialog and has the keyboard. */
  readonly isAsking = input(false);
  readonly cancelled = output<void>();
  readonly closed = output<void>();

  protected readonly shownPercent = computed(
    () => this.percent() ?? Math.round((100 * this.done()) / (this.total() || 1)),
  );
  private readonly cancel = viewChild<string, ElementRef<HTMLElement>>('cancel', { read: ElementRef });
  private readonly close = viewChild.required<string, ElementRef<HTMLElement>>('close', { read: ElementRef });

  constructor() {
    // Enter must not undo what is under way, nor answer behind a question's back
    afterRenderEffect(() => {
      const buttons = { running: undefined, done: this.close(), failed: this.close(), idle: this.cancel() };
      const button = buttons[this.state()];
      if (!this.isAsking()) button?.nativeElement.focus();
    });
  }
}
