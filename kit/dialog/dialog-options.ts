import { InjectionToken, type Signal, type TemplateRef, type Type } from '@angular/core';

/** One button of a dialog. */
export interface DialogAction {
  text: string;
  /** Fills the button with colour. Enter runs its action, unless another one has `isEnterAction`. */
  default?: boolean;
  isEnterAction?: boolean;
  isEscapeAction?: boolean;
  enabled?: Signal<boolean>;
  /** Runs before the dialog closes. The dialog stays open when this returns false or fails. */
  action?: () => unknown;
}

export interface DialogOptions {
  title?: string;
  /** A text, a template or a component. */
  content?: string | TemplateRef<unknown> | Type<unknown>;
  /** The context of a template. A component injects it as DIALOG_COMPONENT_CONTEXT. */
  context?: unknown;
  busy?: Signal<boolean>;
  hideBusyIndicator?: boolean;
  actions?: readonly DialogAction[];
}

export interface ConfirmOptions extends Omit<DialogOptions, 'actions'> {
  cancelText?: string;
  confirmText?: string;
  /** Makes the cancel button the default, for actions that can't be undone. */
  defaultCancel?: boolean;
  confirmEnabled?: Signal<boolean>;
  confirmAction?: () => unknown;
}

export const DIALOG_COMPONENT_CONTEXT = new InjectionToken<unknown>('ORVENNA_DIALOG_COMPONENT_CONTEXT');

/** Returns the buttons of a dialog, with one default at most, and the actions that Enter and Escape run. */
export function dialogActions(given: readonly DialogAction[] = []) {
  const defaultAction = given.find((action) => action.default);
  const actions = given.map((action) => ({ ...action, default: action === defaultAction }));
  return {
    /** The buttons in their order in the dialog. In every dialog the filled button is the last one. */
    buttons: actions.toSorted((one, other) => Number(one.default) - Number(other.default)),
    enterAction: actions.find((action) => action.isEnterAction) ?? actions.find((action) => action.default),
    escapeAction: actions.find((action) => action.isEscapeAction),
    /** The button that has the focus when the dialog opens. */
    firstFocus: actions.find((action) => (action.isEnterAction ?? action.default) && (action.enabled?.() ?? true)),
  };
}
