import { Component, inject, LOCALE_ID, resource, signal } from '@angular/core';
import { email, form } from '@angular/forms/signals';
import { MatButton } from '@angular/material/button';
import type { ReportInformation } from '#bridge/db';
import { FormDialogComponent } from '#kit/form/form-dialog.component';
import { textRule } from '#kit/form/rules';
import { SelectComponent } from '#kit/form/select.component';
import type { Submit } from '#kit/form/submit';
import { TextFieldComponent } from '#kit/form/text-field.component';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { ErrorLineComponent } from '#kit/notice/error-line.component';
import { naturalOrder } from '#kit/text/compare';
import { localName } from '#kit/text/local-name';
import { ProjectsService } from '../../state/projects.service.ts';
import { canEnterPhone, isPhoneNumber, isPostalCode } from './contact-rules.ts';
import { countries, dialCodeOf } from './countries.ts';

const emptyHeader = {
  title: '',
  company: '',
  technician: '',
  streetaddress: '',
  city: '',
  state: '',
  postalcode: '',
  country: '',
  phone: '',
  email: '',
};
const MAX_TEXT_LENGTH = 49;

/** Lets the user edit what is at the top of a project's reports. */
@Component({
  selector: 'app-reports-informations',
  imports: [
    ErrorLineComponent,
    FormDialogComponent,
    MatButton,
    SelectComponent,
    SmallButtonComponent,
    TextFieldComponent,
  ],
  templateUrl: './report-header.component.html',
  styleUrl: './report-header.component.scss',
})
export class ReportsInformationsComponent {
  private readonly projects = inject(ProjectsService);
  private readonly project = this.projects.getActiveProject();
  private readonly locale = inject(LOCALE_ID);
  private readonly compare = naturalOrder(this.locale);

  private readonly typed = signal(emptyHeader);
  protected readonly logo = signal<string | undefined>(undefined);
  protected readonly logoProblem = signal('');
  protected readonly header = resource({
    loader: async () => {
      if (!this.project) throw new Error($localize`Select a project first.`);
      const header = (await this.projects.getReportHeader(this.project)) ?? {};
      // what the user has typed meanwhile stays
      const typed = Object.entries(this.typed()).filter(([, text]) => text);
      const stored = Object.keys(emptyHeader).map((key) => [key, header[key as keyof typeof emptyHeader] ?? '']);
      this.typed.set(Object.fromEntries([...stored, ...typed]));
      this.logo.set(header.companyLogo || undefined);
      return header;
    },
  });

  protected readonly fields = form(this.typed, (path) => {
    const tooLong = $localize`At most ${MAX_TEXT_LENGTH}:count: characters`;
    for (const field of [
      path.title,
      path.company,
      path.technician,
      path.streetaddress,
      path.city,
      path.state,
      path.email,
    ])
      textRule(field, (text) => (text.length > MAX_TEXT_LENGTH ? tooLong : undefined));
    email(path.email, { message: $localize`This is no e-mail address` });
    textRule(path.postalcode, (text) =>
      isPostalCode(text) ? undefined : $localize`3 to 25 letters, digits or hyphens`,
    );
    textRule(path.phone, (text) =>
      isPhoneNumber(text, this.typed().country) ? undefined : $localize`This is no phone number of that country`,
    );
  });
  protected readonly countries = [
    { value: '', text: $localize`Select country code` },
    ...countries
      .map(({ name, iso, dialCode }) => ({
        value: iso,
        text: `${localName('region', iso, name, this.locale)} (${dialCode})`,
      }))
      .sort((one, other) => this.compare(one.text, other.text)),
  ];

  /** Refuses characters that phone numbers can't have. Shortcuts and keys such as Backspace always work. */
  protected filterKey(event: KeyboardEvent) {
    const { country, phone } = this.typed();
    const isCharacter = event.key.length === 1 && !event.ctrlKey && !event.metaKey;
    if (isCharacter && !canEnterPhone(event.key, country, phone, false)) event.preventDefault();
  }
  protected filterPaste(event: ClipboardEvent) {
    const { country, phone } = this.typed();
    if (!canEnterPhone(event.clipboardData?.getData('text') ?? '', country, phone, true)) event.preventDefault();
  }

  protected dropLogo(event: DragEvent) {
    event.preventDefault();
    const file = event.dataTransfer?.files[0];
    const isAccepted = !file || /^image\/(jpeg|png)/.test(file.type);
    this.logoProblem.set(isAccepted ? '' : $localize`Only JPEG and PNG pictures can be dropped here.`);
    if (file && isAccepted) void this.useLogo(file);
  }
  protected chooseLogo({ target }: Event) {
    const input = target as HTMLInputElement;
    const file = input.files?.[0];
    if (file) void this.useLogo(file);
    input.value = ''; // otherwise the browser would ignore the same file when it is chosen again
  }

  /** Keeps the logo as it was when the file can't be shown as a picture. */
  private async useLogo(file: File) {
    const isPicture = file.type.startsWith('image/');
    const picture = isPicture ? await readPicture(file).catch(() => undefined) : undefined;
    if (picture) this.logo.set(picture);
    this.logoProblem.set(picture ? '' : $localize`This file is no picture.`);
  }

  protected readonly save: Submit = async () => {
    const values = this.typed();
    const reportInformation: ReportInformation = {
      ...values,
      dialCode: values.phone && dialCodeOf(values.country),
      companyLogo: this.logo(),
    };
    const reply = await this.projects.saveProjectSettings(this.project, { reportInformation });
    return reply ? undefined : $localize`The change could not be saved.`;
  };
}

/** Returns a picture as a data URL. Throws when the file isn't a picture, even if its name says so. */
async function readPicture(file: File): Promise<string> {
  const reader = new FileReader();
  await new Promise((resolve, reject) => {
    reader.onload = resolve;
    reader.onerror = reject;
    reader.readAsDataURL(file);
  });
  const picture = new Image();
  picture.src = String(reader.result);
  await picture.decode();
  return picture.src;
}
