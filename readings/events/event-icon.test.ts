import assert from 'node:assert/strict';
import { existsSync } from 'node:fs';
import { test } from 'node:test';
import { eventNames, normalizeEventTypeName, resolveEventIconName } from './event-icon.ts';

for (const [name, icon] of [
  [undefined, 'Unknown'],
  ['FiberEnd-white-white', 'FiberEnd'],
  ['FiberEnd-white.png', 'FiberEnd-white.png'],
  ['End', 'FiberEnd'],
  ['End Link', 'Receive_Cable'],
  ['START', 'Launch_Cable'],
  ['Semi_Splitter_1_8_N', 'Splitter_1_8_N'],
  ['Semi_Splitter_X_N', 'Unknown'],
  ['fiber end', 'fiber end'],
] as const)
  test(`icon of the type ${name}`, () => assert.equal(normalizeEventTypeName(name), icon));

const bare = { EventType: 'AUTO', ReflectionLoss: 0, Spliceloss: -99999 };
for (const [what, event, index, icon] of [
  ['the first', bare, 0, 'Launch_Cable'],
  ['the last', bare, 2, 'FiberEnd'],
  ['one without values', bare, 1, 'ConnectorOtdr'],
  ['a loss of 5 dB', { ...bare, Spliceloss: 5 }, 1, 'Splice'],
  ['a larger loss', { ...bare, Spliceloss: '5.01' }, 1, 'HCF_Adaptor_S2H'],
  ['a large gain', { ...bare, Spliceloss: -6 }, 1, 'HCF_Adaptor_H2S'],
  ['a reflection', { ...bare, ReflectionLoss: -45, Spliceloss: 0.3 }, 1, 'Reflectance'],
  ['a nature', { ...bare, EventNature: 'GAIN' }, 1, 'Bend'],
  ['a type beside "auto"', { EventType: 'Splice', type: 'auto' }, 1, 'Splice'],
] as const)
  test(`icon of an unnamed event: ${what}`, () => assert.equal(resolveEventIconName(event, index, 3), icon));

test('every icon has its pictures, for the light and the dark theme', () => {
  const file = (name: string) => new URL(`../../assets/otdr-icons/${name}.png`, import.meta.url);
  for (const icon of Object.keys(eventNames))
    for (const name of [icon, `${icon}-white`]) assert.ok(existsSync(file(name)), name);
});
