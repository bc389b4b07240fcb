import type { CDM } from '#cdm';
import { containerFile } from '#test/builders/container-file';
import { sorFile } from '#test/builders/sor-file';
import assert from 'node:assert/strict';
import { createCipheriv, randomBytes } from 'node:crypto';
import { test } from 'node:test';
import { instrumentFormat } from './formats.ts';
import { NONCE_BYTES, sealMagic } from './sealed-record.ts';

const key = '00ff'.repeat(16);
const small = sorFile({ samples: 200 });

const resultOf = (type: 'cd' | 'ravlin', data: object = {}): CDM => ({
  assetInfo: { assetType: 'tester' },
  tests: [{ type, label: type, results: { status: 'pass', testTime: '2026-03-14T09:26:53', data } }],
});

const read = (name: string, bytes: Uint8Array, sealKey?: string) =>
  instrumentFormat(name)?.read(bytes, name, { sealKey });

/** Seals an OTDR record as a `.csor` file. */
function sealedFile(content: Uint8Array): Uint8Array {
  const nonce = randomBytes(NONCE_BYTES);
  const cipher = createCipheriv('aes-256-gcm', Buffer.from(key, 'hex'), nonce).setAAD(sealMagic);
  const sealed = [cipher.update(content), cipher.final()];
  return new Uint8Array(Buffer.concat([sealMagic, nonce, cipher.getAuthTag(), ...sealed]));
}

test('reads files with known endings in any letter case, and no others', () => {
  for (const name of ['7.sor', '7.SOR', 'cable.7.Sor', '7.MSOR']) assert.equal(read(name, small)?.status, 'OK', name);
  for (const name of ['7.json', 'sor', '7.sor.txt', '7.constructor']) assert.equal(instrumentFormat(name), undefined);
});

test('sealed records need their key', () => {
  const sealed = sealedFile(small);
  assert.equal(read('7.CSOR', sealed, key)?.cdm?.tests[0].description, '7.sor');
  assert.match(read('7.csor', sealed)!.comment, /no key .* is set/);
  assert.match(read('7.csor', sealed, key.replace('f', 'e'))!.comment, /another key, or it is damaged/);
  assert.match(read('7.csor', sealed.with(-1, sealed.at(-1)! ^ 1), key)!.comment, /another key, or it is damaged/);
  assert.match(read('7.csor', small, key)!.comment, /not a sealed record/);
});

test('containers hold the kind of result that their ending says', () => {
  const file = containerFile(resultOf('cd', { fiberLengthM: 40_000 }));
  assert.deepEqual(read('7.ocd', file)?.cdm, resultOf('cd', { fiberLengthM: 40_000 }));
  assert.match(read('7.pmd', file)!.comment, /another kind of result/);
  assert.match(read('7.ocd', file.subarray(0, -3))!.comment, /damaged/);
  assert.match(read('7.ats', small)!.comment, /not in Lumatrace's format/);
});

test('a combined result gets alarm thresholds and kilometres', () => {
  const otdr = {
    configuration: { otdrSettings: { alarmThresholds: { spliceLossdB: 0.1 } } },
    results: { data: { otdrResults: { distanceUnits: 'ft', measuredResults: [{ fiberLength: 1000 }] } } },
  };
  const result = read('7.rvln', containerFile(resultOf('ravlin', { ravlSeqTests: { OTDR: otdr } })));
  const [first] = (result?.cdm as CDM).tests;
  assert.ok(first.type === 'ravlin');
  const { configuration, results } = first.results.data.ravlSeqTests!.OTDR!;
  assert.equal(first.schemaVersion, '2.1.0');
  assert.equal(configuration!.otdrSettings!.alarmThresholds!.spliceLossdB, 0.1);
  assert.equal(configuration!.otdrSettings!.alarmThresholds!.connectorLossdB, 0.75);
  assert.equal(results!.data!.otdrResults!.measuredResults![0]!.fiberLength!.toFixed(6), '0.304800');

  const odd = containerFile(resultOf('ravlin', { ravlSeqTests: { OTDR: { results: { data: { otdrResults: 5 } } } } }));
  assert.match(read('7.rvln', odd)!.comment, /damaged/);
});
