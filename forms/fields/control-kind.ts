import type { DynamicPropertyInternal } from '../tree/property.ts';

const textKinds = ['input', 'short', 'medium', 'long'];
const kindsByType: Readonly<Record<string, readonly string[]>> = {
  string: [...textKinds, 'select', 'textarea', 'password', 'pem', 'pemkey'],
  number: [...textKinds, 'select'],
  integer: [...textKinds, 'select'],
  boolean: ['select', 'checkbox', 'switch'],
};

/** Returns the control that edits a single value, or undefined when it has none. */
export function controlKind(property: DynamicPropertyInternal, booleanControl: string): string | undefined {
  const type = property.type() ?? '';
  if (property.schema().enum?.length) return 'select';
  const { boolean = booleanControl, keyFor } = property.extensions().uiControl ?? {};
  const kind = type === 'boolean' ? boolean.toLowerCase() : (property.control() ?? 'input');
  const isElsewhere = kind === 'pemkey' && keyFor; // imported together with its certificate
  return kindsByType[type]?.includes(kind) && !isElsewhere ? kind : undefined;
}
