import forge from 'node-forge';
import { pemBlock } from './pem-blocks.ts';

/** A file that needs a password: a PEM text, or the bytes of a PKCS #12 container. */
export type ProtectedFile = string | Uint8Array;

/**
 * Returns the certificate and key of a file as PEM text, or undefined when the password is wrong. Errors of
 * `node-forge` are not passed on, because they may reveal something of the key.
 */
export function openProtected(file: ProtectedFile, password: string): string | undefined {
  try {
    if (typeof file !== 'string') return containerText(file, password);
    return opensKey(file, password) ? file : undefined;
  } catch {
    return undefined;
  }
}

/** Whether the password opens the key. The decrypted key is not used: forms store the key as it is in the file. */
function opensKey(text: string, password: string): boolean {
  const secret = forge.util.encodeUtf8(password);
  const encrypted = pemBlock(text, 'ENCRYPTED PRIVATE KEY');
  if (!encrypted) return !!forge.pki.decryptRsaPrivateKey(pemBlock(text, 'RSA PRIVATE KEY'), secret);
  return !!forge.pki.decryptPrivateKeyInfo(forge.pki.encryptedPrivateKeyFromPem(encrypted), secret);
}

/** Returns the first certificate and the first key of a container as PEM text. */
function containerText(bytes: Uint8Array, password: string): string | undefined {
  const container = openContainer(forge.util.binary.raw.encode(bytes), password);
  const firstBag = (...names: string[]) =>
    names.flatMap((name) => container.getBags({ bagType: forge.pki.oids[name] })[forge.pki.oids[name]!] ?? [])[0];
  const certificate = firstBag('certBag');
  const key = firstBag('keyBag', 'pkcs8ShroudedKeyBag');
  if (!certificate) return undefined;
  // `node-forge` decodes only RSA; anything else is copied from the container as it is
  const parts = [
    certificate.cert
      ? forge.pki.certificateToPem(certificate.cert)
      : forge.pem.encode({ type: 'CERTIFICATE', body: forge.asn1.toDer(certificate.asn1).getBytes() }),
    key && (key.key ? forge.pki.privateKeyToPem(key.key) : forge.pki.privateKeyInfoToPem(key.asn1)),
  ];
  return parts.filter(Boolean).join('\n');
}

/**
 * Newer containers use the password in two forms: as characters for the MAC, which protects the contents from changes,
 * and as UTF-8 for the encryption. `node-forge` uses only one form, so such a container is opened again without its
 * MAC.
 */
function openContainer(der: string, password: string): forge.pkcs12.Pkcs12Pfx {
  const container = forge.asn1.fromDer(der);
  try {
    return forge.pkcs12.pkcs12FromAsn1(container, password);
  } catch (error) {
    // A wrong MAC means a wrong password. Don't try again without the MAC: then any password would open a container
    // that isn't encrypted.
    if (String(error).includes('MAC')) throw error;
    (container.value as forge.asn1.Asn1[]).splice(2);
    return forge.pkcs12.pkcs12FromAsn1(container, forge.util.encodeUtf8(password));
  }
}
