/** Kinds of keys, in the order in which a text of several keys has them. */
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

/** The first block with this label, its boundary lines included; '' when there is none. */
export function pemBlock(text: string, label: string): string {
  const lastLine = `-----END ${label}-----`;
  const start = text.indexOf(`-----BEGIN ${label}-----`);
  const end = text.indexOf(lastLine, start);
  return start < 0 || end < 0 ? '' : text.slice(start, end + lastLine.length);
}

const blocks = (text: string, labels: readonly string[]) =>
  labels.map((label) => pemBlock(text, label)).filter(Boolean);

/** The first key of each kind. */
export const keyText = (text: string): string => blocks(text, keyLabels).join('\n');

/** The first certificate, request and revocation list: of a chain only its first certificate. */
export const certificateText = (text: string): string =>
  blocks(text, ['CERTIFICATE', 'CERTIFICATE REQUEST', 'X509 CRL']).join('\r\n');

/** An RSA key counts also when it is open. */
export const needsPassword = (text: string): boolean =>
  blocks(text, ['ENCRYPTED PRIVATE KEY', 'RSA PRIVATE KEY']).length > 0;

/** Names the kinds of keys in a text. */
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
