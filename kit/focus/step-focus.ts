/** Left and right lead through buttons that are one stop for Tab: a handler for `keydown` of what holds them. */
export function stepFocus(key: KeyboardEvent) {
  const step = { ArrowLeft: -1, ArrowRight: 1 }[key.key];
  const buttons = [...(key.currentTarget as HTMLElement).querySelectorAll('button')];
  const next = step && buttons[buttons.indexOf(key.target as HTMLButtonElement) + step];
  if (!next) return;
  key.preventDefault();
  next.focus();
}
