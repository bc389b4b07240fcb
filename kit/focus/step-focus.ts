/**
 * Moves the focus between buttons with the left and right arrows, for a group of buttons that is one stop for Tab.
 * Handles `keydown` of the element around them.
 */
export function stepFocus(key: KeyboardEvent) {
  const step = { ArrowLeft: -1, ArrowRight: 1 }[key.key];
  const buttons = [...(key.currentTarget as HTMLElement).querySelectorAll('button')];
  const next = step && buttons[buttons.indexOf(key.target as HTMLButtonElement) + step];
  if (!next) return;
  key.preventDefault();
  next.focus();
}
