import forge from 'node-forge';
import { pemBlock } from './pem-blocks.ts';

/** A file that needs a password: a PEM text, or the bytes of a PKCS #12 container. */
export type ProtectedFile = string | Uint8Array;

/** What the password opens, as PEM text; nothing when it doesn't. The reader's own words stay unsaid: they may tell of the key. */
export function openProtected(file: ProtectedFile, password: string): string | undefined {
  try {
    if (typeof file !== 'string') return containerText(file, password);
    return opensKey(file, password) ? file : undefined;
  } catch {
    return undefined;
  }
}

/** The text keeps its encrypted key. */
function opensKey(text: string, password: string): boolean {
  const secret = forge.util.encodeUtf8(password);
  const encrypted = pemBlock(text, 'ENCRYPTED PRIVATE KEY');
  if (!encrypted) return !!forge.pki.decryptRsaPrivateKey(pemBlock(text, 'RSA PRIVATE KEY'), secret);
  return !!forge.pki.decryptPrivateKeyInfo(forge.pki.encryptedPrivateKeyFromPem(encrypted), secret);
}

/** Its first certificate and its first key. */
function containerText(bytes: Uint8Array, password: string): string | undefined {
  const container = openContainer(forge.util.binary.raw.encode(bytes), password);
  const firstBag = (...names: string[]) =>
    names.flatMap((name) => container.getBags({ bagType: forge.pki.oids[name] })[forge.pki.oids[name]!] ?? [])[0];
  const certificate = firstBag('certBag');
  const key = firstBag('keyBag', 'pkcs8ShroudedKeyBag');
  if (!certificate) return undefined;
  // the library knows only RSA; all else comes as it stands in the container
  const parts = [
    certificate.cert
      ? forge.pki.certificateToPem(certificate.cert)
      : forge.pem.encode({ type: 'CERTIFICATE', body: forge.asn1.toDer(certificate.asn1).getBytes() }),
    key && (key.key ? forge.pki.privateKeyToPem(key.key) : forge.pki.privateKeyInfoToPem(key.asn1)),
  ];
  return parts.filter(Boolean).join('\n');
}

/** Newer containers take a password as characters for their seal and as UTF-8 for their cipher; the library knows one form. */
function openContainer(der: string, password: string): forge.pkcs12.Pkcs12Pfx {
  const container = forge.asn1.fromDer(der);
  try {
    return forge.pkcs12.pkcs12FromAsn1(container, password);
  } catch (error) {
    // past a wrong seal any password would open a container that is merely sealed
    if (String(error).includes('MAC')) throw error;
    (container.value as forge.asn1.Asn1[]).splice(2);
    return forge.pkcs12.pkcs12FromAsn1(container, forge.util.encodeUtf8(password));
  }
}
