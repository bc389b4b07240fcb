import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { askBeforeLeaving } from '#kit/frame/leaving';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { userDecimals } from '../shared/user-numbers.ts';
import { ProjectsService } from '../state/projects.service.ts';
import { ConfigCorrection } from './config-correction.ts';
import { typedText, typedValue, type UserFormat } from './edit-value.ts';
import type { ConfigEdit } from './sections/config-value.ts';

/** Lets the user correct a setting in its place. An unchanged value isn't stored. */
@Component({
  selector: 'app-config-editor',
  imports: [SmallButtonComponent],
  template: `
    @if (choices(); as choices) {
      <select #field [attr.aria-label]="label()" (change)="draft.set(field.value)">
        @for (choice of choices; track $index) {
          <option [value]="$index" [selected]="draft() === '' + $index">{{ choice.text }}</option>
        }
      </select>
    } @else {
      <input
        #field
        [attr.aria-label]="label()"
        [attr.aria-invalid]="problem() !== undefined"
        [value]="draft()"
        (input)="draft.set(field.value)"
        (change)="isTypingDone.set(true)"
        (keydown.enter)="saveByKey($event)"
      />
    }
    @if (units(); as units) {
      <span>{{ units }}</span>
    }
    <button
      kitIcon="check"
      i18n-label
      label="Save"
      [disabled]="value() === undefined || correction.isSaving()"
      (click)="save()"
    ></button>
    <button
      kitIcon="x"
      i18n-label
      label="Cancel"
      [disabled]="correction.isSaving()"
      (click)="correction.close()"
    ></button>
    @if (problem() ?? correction.failure(); as failure) {
      <p role="alert">{{ failure }}</p>
    }
  `,
  host: { '(keydown.escape)': 'cancel($event)' },
  styleUrl: '../shared/edit-in-place.scss',
})
export class ConfigEditorComponent {
  readonly edit = input.required<ConfigEdit>();
  /** The name of the setting, for screen readers. */
  readonly label = input.required<string>();

  protected readonly correction = inject(ConfigCorrection);
  private readonly distanceUnits = inject(ProjectsService).getDistanceUnits;
  private readonly decimalSign = userDecimals()('.');
  private readonly format = computed((): UserFormat => ({
    distanceUnits: this.distanceUnits(),
    decimalSign: this.decimalSign,
  }));
  protected readonly units = computed(() => (this.edit().units === 'm' ? this.distanceUnits() : this.edit().units));

  protected readonly choices = computed(() => {
    const { types, choices } = this.edit();
    if (choices) return choices.map((value) => ({ value, text: String(value) }));
    return types.includes('boolean')
      ? [
          { value: true, text: $localize`Yes` },
          { value: false, text: $localize`No` },
        ]
      : undefined;
  });
  /** The stored value as text, or the index of its choice. "-1" when it is none of the choices. */
  private readonly storedDraft = computed(() => {
    const index = this.choices()?.findIndex(({ value }) => value === this.edit().stored);
    return index === undefined ? typedText(this.edit(), this.format()) : String(index);
  });
  /** When the stored value is none of the choices, the list shows the first choice. */
  private readonly initialDraft = computed(() =>
    this.choices() && this.storedDraft() === '-1' ? '0' : this.storedDraft(),
  );
  /** What the user has typed, or the index of the choice. */
  protected readonly draft = linkedSignal(this.initialDraft);
  protected readonly value = computed(() => {
    const choices = this.choices();
    return choices ? choices[Number(this.draft())]?.value : typedValue(this.draft(), this.edit(), this.format());
  });
  /**
   * Set when the user presses Enter or leaves the field. Problems are shown only from then on, because a number may be
   * unfinished while the user types.
   */
  protected readonly isTypingDone = linkedSignal({ source: this.draft, computation: () => false });
  protected readonly problem = computed(() =>
    this.isTypingDone() && this.value() === undefined && this.edit().units === 'm'
      ? $localize`Enter a length above 0, such as 1${this.decimalSign}:decimalSign:5.`
      : undefined,
  );

  private readonly field = viewChild.required<ElementRef<HTMLInputElement | HTMLSelectElement>>('field');

  constructor() {
    askBeforeLeaving(() => this.draft() !== this.initialDraft());
    afterNextRender(() => {
      const { nativeElement: field } = this.field();
      field.focus();
      if (field instanceof HTMLInputElement) field.select();
    });
  }

  protected cancel(key: Event) {
    key.stopPropagation();
    if (!this.correction.isSaving()) this.correction.close();
  }

  protected saveByKey(key: Event) {
    key.preventDefault(); // otherwise Enter would also press the pencil, which then gets the focus
    this.save();
  }

  protected save() {
    if (this.draft() === this.storedDraft()) this.correction.close();
    else if (this.value() !== undefined) void this.correction.save(this.value());
  }
}
