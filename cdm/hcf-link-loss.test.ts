import assert from 'node:assert/strict';
import { test } from 'node:test';
import { LINK_LOSS_SENTINEL } from './document.ts';
import { calculateHcfLinkLossBetweenAdapters } from './hcf-link-loss.ts';
import { type EventRecord, normalizeEvent } from './views/otdr-event.ts';

const adapter = (event: EventRecord = {}) => ({ EventNature: 'HCF-ADAPTER', ...event });
const link = (last: EventRecord) => [
  adapter({ Slope: 9, sectionLength: 9 }),
  { Slope: 2, sectionLengthM: 500, sectionLength: 500 },
  adapter({ Slope: -2, sectionLength: 0.25 }),
  { Slope: LINK_LOSS_SENTINEL, sectionLength: 1 },
  { ...last, EventNature: 'HCF_Adaptor_H2S' },
  { Slope: 9, sectionLength: 9 },
];

for (const [name, events, expected] of [
  ['adds the sections between the outermost adapters', link({ Totalloss: 3.2 }), 4.7],
  ['takes the stored cumulative loss instead', link({ Totalloss: null, cumulativeLossdB: 2.4 }), 3.9],
  ['no end loss', link({}), undefined],
  ['an end loss of 0', link({ Totalloss: 0 }), undefined],
  ['an end loss left open', link({ Totalloss: LINK_LOSS_SENTINEL }), undefined],
  ['one adapter', [adapter({ Totalloss: 3 }), { EventNature: 'LOSS', Totalloss: 3 }], undefined],
] as const)
  test(`link loss: ${name}`, () =>
    assert.equal(calculateHcfLinkLossBetweenAdapters(events.map(normalizeEvent)), expected));
