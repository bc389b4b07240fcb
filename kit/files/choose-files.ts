/** Keeps inputs alive while their dialogs are open. The browser would drop them, and with them the user's choice. */
const openInputs = new Set<HTMLInputElement>();

/** Lets the user choose files. Returns none when they cancel. `accept` lists endings, like ".sor,.json". */
export function chooseFiles(accept = '', { multiple = true } = {}): Promise<readonly File[]> {
  const input = document.createElement('input');
  input.type = 'file';
  input.multiple = multiple;
  input.accept = accept;
  openInputs.add(input);
  return new Promise<readonly File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  }).finally(() => openInputs.delete(input));
}
