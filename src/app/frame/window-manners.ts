/** With Control: browser windows, bookmarks, downloads, the page's source or its print, where nobody expects a browser. */
const BROWSER_KEYS = 'ntosuhjdbp';

/** Makes the page behave like a program's window: what no screen has handled does not fall to the browser. */
export function teachWindowManners(target: EventTarget = window) {
  const unhandled = (type: string, handle: (event: Event) => void) =>
    target.addEventListener(type, (event) => event.defaultPrevented || handle(event));

  unhandled('dragover', (event) => {
    event.preventDefault();
    const { dataTransfer } = event as DragEvent;
    if (dataTransfer) dataTransfer.dropEffect = 'none';
  });
  unhandled('drop', (event) => event.preventDefault()); // otherwise the browser opens the file in a new window
  unhandled('contextmenu', (event) => {
    if (!getSelection()?.toString().trim()) event.preventDefault(); // selected text has a menu of ours
  });
  unhandled('mousedown', (event) => {
    // closing a notice must not move the focus away from where the user works
    if ((event.target as Element).closest('mat-snack-bar-container button')) event.preventDefault();
  });
  unhandled('keydown', (event) => {
    const { key, ctrlKey, metaKey, shiftKey } = event as KeyboardEvent;
    const letter = key.toLowerCase();
    const selectsPage = letter === 'a' && !isEditable(event.target);
    const asksBrowser = key === 'F1' || (shiftKey && key === 'Escape'); // for its help and its task manager
    if (asksBrowser || ((ctrlKey || metaKey) && (selectsPage || BROWSER_KEYS.includes(letter)))) event.preventDefault();
  });
  endDoubleClicks(target);
  sparePassiveButtons(target);
}

/**
 * Disabled buttons stay reachable, so that none takes the keyboard away with it, and do nothing. One that submits its form
 * is left to the form: Enter may follow the last letter before the page has enabled it.
 */
function sparePassiveButtons(target: EventTarget) {
  const spare = (event: Event) => {
    if (!(event.target as Element).closest('button[aria-disabled="true"]:not([type="submit"])')) return;
    event.preventDefault(); // otherwise it submits its form
    event.stopImmediatePropagation();
  };
  target.addEventListener('click', spare, { capture: true });
}

/**
 * When the first click takes its button, dialog or menu away, or covers it with a dialog, a second one does not act on what
 * is there instead.
 */
function endDoubleClicks(target: EventTarget) {
  let begunIn: Element | null = null;
  for (const type of ['mousedown', 'click', 'dblclick'])
    target.addEventListener(
      type,
      (event) => {
        const { detail } = event as MouseEvent;
        const there = event.target as Element;
        if (type === 'mousedown' && detail === 1) begunIn = there.closest('button, .cdk-overlay-pane');
        if (detail < 2 || !begunIn || begunIn.contains(there)) return;
        event.preventDefault();
        event.stopImmediatePropagation();
      },
      { capture: true },
    );
}

const isEditable = (target: EventTarget | null) =>
  target instanceof Element && target.closest('input, textarea, [contenteditable]') !== null;
