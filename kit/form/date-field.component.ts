import { booleanAttribute, Component, computed, inject, input, LOCALE_ID } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { dateString } from '../dates/date-texts.ts';
import { datePattern, readTypedDate, typedDate } from '../dates/typed-date.ts';
import { SmallButtonComponent } from '../icon/small-button.component.ts';

/** A day such as "2026-03-10". Users type it in the order of their language, or pick it in the system's calendar. */
@Component({
  selector: 'kit-date-field',
  imports: [MatFormFieldModule, MatInputModule, SmallButtonComponent],
  template: `
    <mat-form-field appearance="outline" subscriptSizing="dynamic">
      <mat-label>{{ label() }}</mat-label>
      <input
        matInput
        #text
        autocomplete="off"
        [value]="dayText()"
        [placeholder]="pattern"
        [disabled]="field()().disabled()"
        [attr.cdkFocusInitial]="first() ? '' : null"
        (focus)="text.select()"
        (change)="readText(text)"
      />
      <button
        matSuffix
        kitIcon="calendar-days"
        i18n-label
        label="Calendar"
        [disabled]="field()().disabled()"
        (click)="calendar.showPicker(); $event.stopPropagation()"
      ></button>
    </mat-form-field>
    <input
      #calendar
      type="date"
      tabindex="-1"
      aria-hidden="true"
      [value]="field()().value()"
      (change)="readCalendar(calendar.value)"
    />
  `,
  styleUrl: './field.scss',
  styles: `
    :host {
      position: relative;
    }
    button {
      margin-right: var(--lum-1);
    }
    [type='date'] {
      position: absolute; /* the calendar opens below it */
      inset: 0 0 auto auto;
      height: 36px;
      width: 0;
      padding: 0;
      border: 0;
      opacity: 0;
      pointer-events: none;
    }
  `,
})
export class DateFieldComponent {
  readonly field = input.required<FieldTree<string>>();
  readonly label = input.required<string>();
  /** The field has the focus when the dialog opens. */
  readonly first = input(false, { transform: booleanAttribute });

  private readonly locale = inject(LOCALE_ID);
  protected readonly pattern = datePattern(this.locale);
  protected readonly dayText = computed(() => {
    const day = this.field()().value();
    return day && typedDate(new Date(`${day}T00:00`), this.locale);
  });

  /** A text that is not a date changes nothing. */
  protected readText(text: HTMLInputElement) {
    const day = text.value.trim() && dateString(readTypedDate(text.value, this.locale));
    if (day !== undefined) this.changeDay(day);
    text.value = this.dayText();
  }

  protected readCalendar(day: string) {
    if (day) this.changeDay(day);
  }

  private changeDay(day: string) {
    const field = this.field()();
    field.value.set(day);
    field.markAsDirty();
  }
}
