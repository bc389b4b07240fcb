import '@angular/localize/init';
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { test } from 'node:test';
import { certificateDetails } from './certificate-details.ts';
import { openProtected } from './open-protected.ts';
import { certificateText, keyKinds, keyText, needsPassword, pemBlock } from './pem-blocks.ts';

// Made with OpenSSL: one certificate with an RSA key, one with an elliptic curve. The file names say how they are
// protected.
const sample = (name: string) => readFileSync(new URL(`samples/${name}`, import.meta.url));

for (const [file, password, name, kinds] of [
  ['aes-rsa.pfx', 'pässwörd', 'harbour.demo', ['Private RSA Key']],
  ['aes-ec.pfx', 'secret', 'mill-lane.demo', ['Private Key']],
  ['triple-des-ec.pfx', 'pässwörd', 'mill-lane.demo', ['Private Key']],
  ['rc2-rsa.pfx', 'secret', 'harbour.demo', ['Private RSA Key']],
] as const)
  test(`${file} opens with its password alone`, () => {
    const text = openProtected(sample(file), password)!;
    assert.equal(certificateDetails(text)?.name, name);
    assert.deepEqual(keyKinds(text), kinds);
    for (const wrong of ['Secret', '']) assert.equal(openProtected(sample(file), wrong), undefined);
  });

for (const [file, password] of [
  ['encrypted-key.pem', 'pässwörd'],
  ['traditional-key.pem', 'secret'],
] as const)
  test(`${file} opens with its password and stays as it is`, () => {
    const text = String(sample(file));
    assert.equal(needsPassword(text), true);
    assert.equal(openProtected(text, password), text);
    assert.equal(openProtected(text, 'wrong'), undefined);
  });

test('a file that is damaged or not protected is refused like a wrong password', () => {
  for (const file of [new Uint8Array([1, 2, 3]), 'no key', String(sample('scrypt-key.pem'))])
    assert.equal(openProtected(file, 'secret'), undefined);
});

test('a certificate is read whatever its key is', () => {
  const details = certificateDetails(String(sample('open-key.pem')))!;
  assert.equal(details.subject, 'C=DE, O=Demo Cables, CN=mill-lane.demo');
  assert.equal(details.issuer, details.subject);
  assert.match(details.serialNumber, /^[0-9a-f]{38,42}$/);
  assert.equal(details.validTo.getTime() - details.validFrom.getTime(), 3650 * 24 * 3600 * 1000);
  for (const damaged of [
    '',
    'x',
    String(sample('open-key.pem')).replace('MII', 'MIX'),
    String(sample('scrypt-key.pem')),
  ])
    assert.equal(certificateDetails(damaged), undefined);
});

test('keys and certificates are cut out of a text', () => {
  const block = (label: string, body = 'AA') => `-----BEGIN ${label}-----\n${body}\n-----END ${label}-----`;
  const text = ['PRIVATE KEY', 'X509 CRL', 'CERTIFICATE', 'PUBLIC KEY'].map((label) => block(label)).join('\n');
  assert.equal(keyText(text), `${block('PUBLIC KEY')}\n${block('PRIVATE KEY')}`);
  assert.equal(certificateText(text + block('CERTIFICATE', 'BB')), `${block('CERTIFICATE')}\r\n${block('X509 CRL')}`);
  assert.deepEqual(keyKinds(text), ['Public key', 'Private Key']);
  assert.equal(pemBlock(`-----END PRIVATE KEY-----${text}`, 'PRIVATE KEY'), block('PRIVATE KEY'));
  assert.equal(pemBlock('-----BEGIN PRIVATE KEY-----', 'PRIVATE KEY'), '');
  assert.deepEqual([needsPassword(text), needsPassword(block('RSA PRIVATE KEY'))], [false, true]);
});
