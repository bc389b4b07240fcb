/** Labels of keys, in the order in which `keyText` returns them. */
const keyLabels = [
  'PUBLIC KEY',
  'PRIVATE KEY',
  'PKCS7',
  'DSA PRIVATE KEY',
  'DSA PUBLIC KEY',
  'ENCRYPTED PRIVATE KEY',
  'RSA PRIVATE KEY',
  'EC PRIVATE KEY',
];

/** Returns the first block with a label, including its boundary lines, or '' when there is none. */
export function pemBlock(text: string, label: string): string {
  const lastLine = `-----END ${label}-----`;
  const start = text.indexOf(`-----BEGIN ${label}-----`);
  const end = text.indexOf(lastLine, start);
  return start < 0 || end < 0 ? '' : text.slice(start, end + lastLine.length);
}

const blocks = (text: string, labels: readonly string[]) =>
  labels.map((label) => pemBlock(text, label)).filter(Boolean);

/** Returns the first key of each kind. */
export const keyText = (text: string): string => blocks(text, keyLabels).join('\n');

/** Returns the first certificate, request and revocation list. The rest of a chain is left out. */
export const certificateText = (text: string): string =>
  blocks(text, ['CERTIFICATE', 'CERTIFICATE REQUEST', 'X509 CRL']).join('\r\n');

/** Whether a key may need a password. Every RSA key may: its label is the same with and without one. */
export const needsPassword = (text: string): boolean =>
  blocks(text, ['ENCRYPTED PRIVATE KEY', 'RSA PRIVATE KEY']).length > 0;

/** Returns the names of the kinds of keys in a text. */
export const keyKinds = (text: string): readonly string[] =>
  [
    ['PUBLIC KEY', $localize`Public key`],
    ['PRIVATE KEY', $localize`Private Key`],
    ['RSA PRIVATE KEY', $localize`Private RSA Key`],
    ['ENCRYPTED PRIVATE KEY', $localize`Private Encrypted Key`],
    ['PKCS7', $localize`PKCS#7 Certificate`],
    ['DSA PRIVATE KEY', $localize`DSA Private Key`],
    ['DSA PUBLIC KEY', $localize`DSA Public Key`],
    ['EC PRIVATE KEY', $localize`EC Private Key`],
  ].flatMap(([label = '', name = '']) => (pemBlock(text, label) ? [name] : []));
