/** Lets the user choose files; none when they change their mind. `accept` lists endings, like ".sor,.json". */
export function chooseFiles(accept = '', { multiple = true } = {}): Promise<readonly File[]> {
  const input = document.createElement('input');
  input.type = 'file';
  input.multiple = multiple;
  input.accept = accept;
  return new Promise((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}
