import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, Injector, signal, TemplateRef, type Type } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { BusyBarComponent } from '../notice/busy-bar.component.ts';
import { ErrorLineComponent } from '../notice/error-line.component.ts';
import { errorText } from '../text/error-text.ts';
import { DialogHeadingDirective } from './dialog-heading.directive.ts';
import { DIALOG_COMPONENT_CONTEXT, dialogActions, type DialogAction, type DialogOptions } from './dialog-options.ts';

/** The dialog that `DialogService` opens. */
@Component({
  selector: 'orvenna-dialog',
  imports: [
    BusyBarComponent,
    DialogHeadingDirective,
    ErrorLineComponent,
    MatButtonModule,
    MatDialogModule,
    NgComponentOutlet,
    NgTemplateOutlet,
  ],
  template: `
    @if (options.title) {
      <h1 kitDialogHeading>{{ options.title }}</h1>
    }
    @if (options.content) {
      <mat-dialog-content>
        @if (text) {
          <p>{{ text }}</p>
        } @else if (template) {
          <ng-container *ngTemplateOutlet="template; context: options.context" />
        } @else if (component) {
          <ng-container *ngComponentOutlet="component; injector: contentInjector" />
        }
      </mat-dialog-content>
    }
    @if (failure()) {
      <kit-error-line>{{ failure() }}</kit-error-line>
    }
    @if (!options.hideBusyIndicator) {
      <kit-busy-bar [busy]="busy()" />
    }
    @if (actions.buttons.length) {
      <mat-dialog-actions align="end">
        @for (action of actions.buttons; track $index) {
          <button
            type="button"
            [matButton]="action.default ? 'filled' : 'text'"
            [disabled]="!canRun(action)"
            [attr.cdkFocusInitial]="action === actions.firstFocus ? '' : null"
            (click)="run(action)"
          >
            {{ action.text }}
          </button>
        }
      </mat-dialog-actions>
    }
  `,
  styles: `
    p {
      max-width: 40em; /* long lines are hard to read */
      margin: 0;
      white-space: pre-line;
    }
    kit-error-line {
      margin: 0 var(--lum-6);
    }
    kit-busy-bar {
      margin: var(--lum-2) var(--lum-6) 0;
    }
  `,
})
export class DialogComponent {
  protected readonly options = inject<DialogOptions>(MAT_DIALOG_DATA);
  private readonly dialog = inject(MatDialogRef);
  protected readonly actions = dialogActions(this.options.actions);

  private readonly running = signal(false);
  protected readonly failure = signal('');
  protected readonly busy = computed(() => this.running() || (this.options.busy?.() ?? false));

  protected readonly text = typeof this.options.content === 'string' ? this.options.content : undefined;
  protected readonly template = this.options.content instanceof TemplateRef ? this.options.content : undefined;
  protected readonly component =
    typeof this.options.content === 'function' ? (this.options.content as Type<unknown>) : undefined;
  protected readonly contentInjector = Injector.create({
    parent: inject(Injector),
    providers: [{ provide: DIALOG_COMPONENT_CONTEXT, useValue: this.options.context }],
  });

  constructor() {
    // unlike a listener on the page, `keydownEvents` gets keys only while no other dialog is above this one
    this.dialog
      .keydownEvents()
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.onKey(event));
  }

  protected canRun(action: DialogAction) {
    return !this.busy() && (action.enabled?.() ?? true);
  }

  protected async run(action: DialogAction) {
    if (!this.canRun(action)) return;
    this.running.set(true);
    this.failure.set('');
    try {
      // The dialog stays busy while it closes, so that a double click runs the action only once.
      if ((await action.action?.()) !== false) return this.dialog.close();
    } catch (error) {
      this.failure.set(errorText(error));
    }
    this.running.set(false);
  }

  private onKey(event: KeyboardEvent) {
    const { enterAction, escapeAction } = this.actions;
    const onButton = event.target instanceof Element && event.target.closest('button') !== null;
    let action: DialogAction | undefined;
    if (event.key === 'Escape') action = escapeAction;
    if (event.key === 'Enter' && !onButton) action = enterAction;
    if (!action || event.defaultPrevented || event.isComposing || !this.canRun(action)) return;
    event.preventDefault();
    void this.run(action);
  }
}
