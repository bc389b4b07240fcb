import { Component, effect, inject, output, signal, untracked } from '@angular/core';
import { form, maxLength } from '@angular/forms/signals';
import { MatButtonModule } from '@angular/material/button';
import { MatTooltip } from '@angular/material/tooltip';
import { TextFieldComponent } from '#kit/form/text-field.component';
import { IconComponent } from '#kit/icon/icon.component';
import {
  countLabelSequence,
  generateLabelSequence,
  type LabelSegment,
  parseLabelSequence,
} from '#kit/text/label-sequence';
import { SnackbarService } from '../../state/snackbar.service.ts';
import { labelTexts, MAX_LABELS, startProblem } from './label-rules.ts';

const MAX_LABEL_LENGTH = 30;
const emptyRange = { start: '', end: '' };

/** Generates all labels from a first to a last one. */
@Component({
  selector: 'app-label-range',
  imports: [IconComponent, MatButtonModule, MatTooltip, TextFieldComponent],
  template: `
    <form (submit)="$event.preventDefault(); generateLabels()">
      <kit-text-field i18n-label label="First label" [field]="fields.start" first />
      <kit-text-field i18n-label label="Last label" [field]="fields.end" />
      <button matButton="outlined" [disabled]="!range().start || !range().end" disabledInteractive i18n>
        Generate Labels
      </button>
      <orvenna-icon icon="info" role="img" tabindex="0" [attr.aria-label]="rules" [matTooltip]="rules" />
    </form>
  `,
  styles: `
    form {
      display: flex;
      gap: var(--lum-3);
    }
    kit-text-field {
      width: 200px;
    }
    button,
    orvenna-icon {
      margin-top: 4px;
    }
    orvenna-icon {
      height: 28px;
      align-content: center;
      color: var(--lum-text-2);
    }
  `,
})
export class LabelRangeComponent {
  readonly generated = output<readonly string[]>();

  private readonly notices = inject(SnackbarService);
  protected readonly range = signal(emptyRange);
  protected readonly fields = form(this.range, ({ start, end }) => {
    maxLength(start, MAX_LABEL_LENGTH);
    maxLength(end, MAX_LABEL_LENGTH);
  });
  protected readonly rules = $localize`Both labels have the same length. Numbers count up, and so does each letter that differs: AA001 to AA100 makes 100 labels, A1 to C3 makes 9.`;

  constructor() {
    effect(() => {
      const { start, end } = this.range();
      if (start !== end && !untracked(this.fields.end().dirty)) this.range.set({ start, end: start });
    });
  }

  protected generateLabels() {
    const { start, end } = this.range();
    const segments = parseLabelSequence(start, end);
    const problem = rangeProblem(start, segments);
    if (problem) return this.notices.showError(problem);
    this.generated.emit(generateLabelSequence(segments));
    this.fields().reset(emptyRange);
    this.fields.start().focusBoundControl();
  }
}

function rangeProblem(start: string, segments: readonly LabelSegment[] | undefined): string | undefined {
  if (!segments) return $localize`The labels form no series such as AA001 to AA100. Please try again.`;
  return countLabelSequence(segments) > MAX_LABELS ? labelTexts.tooMany : startProblem(start);
}
