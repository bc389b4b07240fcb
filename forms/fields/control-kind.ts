import type { DynamicPropertyInternal } from '../tree/property.ts';

const textKinds = ['input', 'short', 'medium', 'long'];
const kindsOf: Readonly<Record<string, readonly string[]>> = {
  string: [...textKinds, 'select', 'textarea', 'password', 'pem', 'pemkey'],
  number: [...textKinds, 'select'],
  integer: [...textKinds, 'select'],
  boolean: ['select', 'checkbox', 'switch'],
};

/** The control that edits a single value; none for a value that is edited elsewhere or not at all. */
export function controlKind(property: DynamicPropertyInternal, booleanControl: string): string | undefined {
  const type = property.type() ?? '';
  if (property.schema().enum?.length) return 'select';
  const { uiControl } = property.extensions();
  const kind = type === 'boolean' ? (uiControl?.boolean ?? booleanControl) : (uiControl?.string ?? 'input');
  const wanted = kind.toLowerCase();
  // the key of a certificate comes with it
  if (wanted === 'pemkey' && uiControl?.keyFor) return undefined;
  return kindsOf[type]?.includes(wanted) ? wanted : undefined;
}
