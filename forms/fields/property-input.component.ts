import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  LOCALE_ID,
  output,
  signal,
} from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatSlideToggleModule } from '@angular/material/slide-toggle';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { decimalSign } from '#kit/text/measured-text';
import { PEMInputComponent } from '../certificates/pem-input.component.ts';
import type { DynamicPropertyInternal } from '../tree/property.ts';
import { controlKind } from './control-kind.ts';

/** Edits a single value of a form, in the control that its schema asks for. */
@Component({
  selector: 'orvenna-dynamic-property-input',
  imports: [MatCheckboxModule, MatSlideToggleModule, PEMInputComponent, SmallButtonComponent],
  templateUrl: './property-input.component.html',
  styleUrl: './property-input.component.scss',
  host: { '[class.with-message]': 'showValidationErrors()' },
})
export class DynamicPropertyInputComponent {
  readonly property = input.required<DynamicPropertyInternal>();
  /** Replaces the title of the property; `false` for no title. */
  readonly label = input<string | false>();
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Shows errors at once, not only after the user has left the field. */
  readonly immediateValidation = input(false, { transform: booleanAttribute });
  /** Stores a text while it is typed, not only when the user leaves the field. */
  readonly immediateValue = input(false, { transform: booleanAttribute });
  readonly showValidationErrors = input(true, { transform: booleanAttribute });
  readonly autoFocus = input(false, { transform: booleanAttribute });
  readonly autoOpenSelect = input(false, { transform: booleanAttribute });
  /** The control for a boolean whose schema names none: "select", "checkbox" or "switch". */
  readonly booleanControl = input('select');

  readonly valueChange = output<unknown>();
  /** Emits the value when the user leaves the field. */
  readonly blur = output<unknown>();
  readonly keyEvent = output<KeyboardEvent>();

  protected readonly kind = computed(() => controlKind(this.property(), this.booleanControl()));
  protected readonly isSwitch = () => this.kind() === 'checkbox' || this.kind() === 'switch';
  /** Required fields have a star. Booleans need none, as they always have a value. */
  protected readonly name = computed(() => {
    const name = this.label() || this.property().title();
    return this.property().required() && this.property().type() !== 'boolean' ? `${name} *` : name;
  });
  protected readonly isNumber = computed(() => ['number', 'integer'].includes(this.property().type() ?? ''));
  private readonly decimalSign = decimalSign(inject(LOCALE_ID));

  /** The text in the field. A typed text stays as long as it means the stored value, such as "12." for 12. */
  protected readonly text = linkedSignal<unknown, string>({
    source: () => this.property().value() ?? undefined,
    computation: (value, typed) =>
      typed && this.parse(typed.value) === value ? typed.value : textOf(value, this.decimalSign),
  });
  private readonly parse = (text: string) => valueOf(text, this.isNumber(), this.decimalSign);
  protected readonly isHidden = signal(true);
  protected readonly isSecret = () => this.kind() === 'password' && this.isHidden();

  protected readonly options = computed(() => {
    const { enum: values = [true, false] } = this.property().schema();
    return values.map((value) => ({ value, text: this.property().displayValue(value) || $localize`(no value)` }));
  });
  protected readonly chosenIndex = computed(() =>
    this.options().findIndex(({ value }) => value === this.property().value()),
  );

  private readonly wasLeft = signal(false);
  protected readonly message = computed(() => this.property().validationErrors()[0]?.message);
  protected readonly isWrong = computed(
    () => this.message() !== undefined && (this.immediateValidation() || this.wasLeft()),
  );

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      const field = element.querySelector<HTMLElement>('input, select, textarea, button');
      if (this.autoFocus()) field?.focus();
      if (this.autoFocus() && field instanceof HTMLInputElement) field.select();
      if (this.autoOpenSelect() && field instanceof HTMLSelectElement && navigator.userActivation.isActive)
        field.showPicker();
    });
  }

  protected typeText(text: string) {
    this.text.set(text);
    if (this.immediateValue()) this.changeValue(this.parse(text));
  }

  protected changeValue(value: unknown) {
    if (value === (this.property().value() ?? undefined)) return;
    this.property().setValue(value);
    this.valueChange.emit(value);
  }

  protected leaveText() {
    this.changeValue(this.parse(this.text()));
    this.text.set(textOf(this.property().value(), this.decimalSign)); // shows what was stored: 12 for "12abc"
    this.isHidden.set(true);
    this.leave();
  }
  protected leave() {
    this.wasLeft.set(true);
    this.blur.emit(this.property().value());
  }
}

/** Returns the text for a value. Numbers have the user's decimal sign. */
const textOf = (value: unknown, decimalSign: string): string =>
  typeof value === 'number' ? String(value).replace('.', decimalSign) : String(value ?? '');

/** Returns the value that a text means, or undefined. Only the beginning of the text has to be a number. */
function valueOf(text: string, isNumber: boolean, decimalSign: string): unknown {
  if (!isNumber) return text || undefined;
  const number = Number.parseFloat(text.replace(decimalSign, '.'));
  return Number.isNaN(number) ? undefined : number;
}
