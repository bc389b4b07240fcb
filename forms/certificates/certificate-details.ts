import { derIdentifier, derText, derTime, type DerValue, readDer } from './der.ts';
import { pemBlock } from './pem-blocks.ts';

export interface CertificateDetails {
  /** The attributes of the name, in the order of the certificate: "C=DE, O=Demo Cables, CN=harbour.demo". */
  readonly subject: string;
  readonly issuer: string;
  /** Hexadecimal. */
  readonly serialNumber: string;
  readonly validFrom: Date;
  readonly validTo: Date;
  /** The common name, or the whole subject when there is no common name. */
  readonly name: string;
}

/**
 * Reads the first certificate of a PEM text. Its fields are found by their position, because `node-forge` can't read
 * certificates whose key is not RSA.
 */
export function certificateDetails(pem: string): CertificateDetails | undefined {
  try {
    const [certificate] = readDer(pemBytes(pemBlock(pem, 'CERTIFICATE')));
    const fields = valuesIn(valuesIn(certificate!)[0]!);
    if (fields[0]!.tag === VERSION_TAG) fields.shift(); // certificates of version 1 don't have it
    const [serialNumber, , issuer, validity, subject] = fields as [DerValue, DerValue, DerValue, DerValue, DerValue];
    const [validFrom, validTo] = valuesIn(validity).map(derTime) as [Date, Date];
    const attributes = attributesOf(subject);
    return {
      subject: nameText(attributes),
      issuer: nameText(attributesOf(issuer)),
      serialNumber: Array.from(serialNumber.contents, (byte) => byte.toString(16).padStart(2, '0')).join(''),
      validFrom,
      validTo,
      name: attributes.find(([name]) => name === 'CN')?.[1] ?? nameText(attributes),
    };
  } catch {
    return undefined; // no certificate, or a damaged one
  }
}

const VERSION_TAG = 0xa0;
const valuesIn = ({ contents }: DerValue) => readDer(contents);

const pemBytes = (block: string): Uint8Array =>
  Uint8Array.from(atob(block.replace(/-----[^-]+-----|\s/g, '')), (character) => character.charCodeAt(0));

const shortNames: Readonly<Record<string, string>> = {
  '2.5.4.3': 'CN',
  '2.5.4.4': 'SN',
  '2.5.4.5': 'serialNumber',
  '2.5.4.6': 'C',
  '2.5.4.7': 'L',
  '2.5.4.8': 'ST',
  '2.5.4.10': 'O',
  '2.5.4.11': 'OU',
  '1.2.840.113549.1.9.1': 'E',
  '0.9.2342.19200300.100.1.25': 'DC',
};

const attributesOf = (name: DerValue): [name: string, value: string][] =>
  valuesIn(name)
    .flatMap(valuesIn)
    .map((attribute) => {
      const [identifier, value] = valuesIn(attribute) as [DerValue, DerValue];
      return [shortNames[derIdentifier(identifier)] ?? derIdentifier(identifier), derText(value)];
    });
const nameText = (attributes: readonly [string, string][]) =>
  attributes.map(([name, value]) => `${name}=${value}`).join(', ');
