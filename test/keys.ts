import type { Protocol } from 'devtools-protocol';

const SHIFT = 8;
const modifiers: Record<string, number> = { Alt: 1, Control: 2, Meta: 4, Shift: SHIFT };
const namedKeys: Record<string, { keyCode: number; text?: string }> = {
  Enter: { keyCode: 13, text: '\r' },
  Tab: { keyCode: 9 },
  Escape: { keyCode: 27 },
  Backspace: { keyCode: 8 },
  Delete: { keyCode: 46 },
  Space: { keyCode: 32, text: ' ' },
  PageUp: { keyCode: 33 },
  PageDown: { keyCode: 34 },
  End: { keyCode: 35 },
  Home: { keyCode: 36 },
  ArrowLeft: { keyCode: 37 },
  ArrowUp: { keyCode: 38 },
  ArrowRight: { keyCode: 39 },
  ArrowDown: { keyCode: 40 },
  F2: { keyCode: 113 },
  F5: { keyCode: 116 },
  F10: { keyCode: 121 },
};
/** For these keys the browser edits the text only when the event also names the command. */
const editingCommands: Record<string, string> = { a: 'selectAll', c: 'copy', v: 'paste', x: 'cut', z: 'undo' };

/** Returns the events of pressing and releasing a key, such as `Control+Shift+z`, `Enter` or a single letter. */
export function keyStrokes(keys: string): Protocol.Input.DispatchKeyEventRequest[] {
  const heldModifiers = keys.split('+');
  const name = heldModifiers.pop() ?? '';
  const mask = heldModifiers.reduce((sum, modifier) => sum | (modifiers[modifier] ?? 0), 0);
  const { keyCode, text } = namedKeys[name] ?? { keyCode: name.toUpperCase().charCodeAt(0), text: name };
  const isCommand = (mask & ~SHIFT) !== 0;
  const key = name === 'Space' ? ' ' : name;
  const event = {
    key,
    code: namedKeys[name] ? name : `Key${name.toUpperCase()}`,
    windowsVirtualKeyCode: keyCode,
    modifiers: mask,
  };
  const command = isCommand ? editingCommands[name.toLowerCase()] : undefined;
  return [
    {
      type: text && !isCommand ? 'keyDown' : 'rawKeyDown',
      ...event,
      text: isCommand ? undefined : text,
      commands: command ? [command] : [],
    },
    { type: 'keyUp', ...event },
  ];
}
