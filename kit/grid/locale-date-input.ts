import { formatDate } from '@angular/common';
import type { IAfterGuiAttachedParams, IDateComp, IDateParams } from 'ag-grid-community';
import { dateString } from '../dates/date-texts.ts';
import { datePattern, readTypedDate } from '../dates/typed-date.ts';
import type { GridContext } from './columns-for.ts';

/**
 * The field of all date filters. Users type a date in the order of their language, or pick it in the system's calendar.
 */
export class LocaleDateInputComponent implements IDateComp {
  private date: Date | null = null;
  private locale = '';
  private onDateChanged = () => {};
  private readonly text = document.createElement('input');
  private readonly calendar = document.createElement('input');
  private readonly element = document.createElement('div');

  init({ context, onDateChanged }: IDateParams<unknown, GridContext>) {
    this.locale = context.locale;
    this.onDateChanged = onDateChanged;
    this.text.placeholder = datePattern(this.locale);
    this.text.ariaLabel = $localize`Date`;
    this.text.addEventListener('focus', () => this.text.select());
    this.text.addEventListener('change', () => this.readText());
    this.text.addEventListener('keydown', ({ key }) => {
      if (key === 'Enter') this.readText(); // before the filter applies its date
    });

    this.calendar.type = 'date'; // only its button is visible
    this.calendar.tabIndex = -1;
    this.calendar.ariaLabel = $localize`Calendar`;
    this.calendar.addEventListener('change', () =>
      this.changeDate(this.calendar.value ? new Date(`${this.calendar.value}T00:00`) : null),
    );
    this.element.className = 'kit-date-input';
    this.element.append(this.text, this.calendar);
  }

  getGui = () => this.element;
  afterGuiAttached({ suppressFocus }: IAfterGuiAttachedParams = {}) {
    if (!suppressFocus) this.text.focus({ preventScroll: true });
  }
  setDisabled(isDisabled: boolean) {
    this.text.disabled = isDisabled;
    this.calendar.disabled = isDisabled;
  }

  getDate = () => this.date;

  setDate(date: Date | null) {
    this.date = date;
    this.text.value = date ? formatDate(date, 'shortDate', this.locale) : '';
    this.calendar.value = dateString(date) ?? '';
  }

  /** A text that is not a date changes nothing. */
  private readText() {
    const date = this.text.value.trim() ? readTypedDate(this.text.value, this.locale) : null;
    if (date !== undefined && date?.getTime() !== this.date?.getTime()) this.changeDate(date);
  }

  private changeDate(date: Date | null) {
    this.setDate(date);
    this.onDateChanged();
  }
}
