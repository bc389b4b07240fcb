import { rehydrateCdmFor1_8, type CDM, type DetailedEvent } from '#cdm';
import { lossProfileDocument } from '#test/builders/loss-profile-document';
import { otdrDocument } from '#test/builders/otdr-document';
import { eventTable, type EventGroup, type EventTableOptions } from './event-table.ts';
import { groupsInView } from './groups-in-view.ts';
import { valueText } from './value-text.ts';

const quiet: EventTableOptions = { showCumulativeLoss: false, showFiberSections: false };
const full: EventTableOptions = { showCumulativeLoss: true, showFiberSections: true };

/** An OTDR document whose measured results hold these events. */
function withEvents(...lists: readonly DetailedEvent[][]): CDM {
  const document = rehydrateCdmFor1_8(otdrDocument({ wavelengthsNm: [1310, 1550, 1625].slice(0, lists.length) }));
  document.tests.forEach(({ results }, place) => {
    results.data.otdrResults!.measuredResults![0]!.eventsDetailed = lists[place];
  });
  return document;
}
const lines = ({ lines: all }: EventGroup) =>
  all.map(({ quantity, values }) => [quantity, ...values.map((v) => v.value)]);

it('sets the events of a trace against the nearest ones of the same type', () => {
  const splice = (distance: number, Spliceloss: number) => ({ EventType: 'Splice', distance, Spliceloss });
  const document = withEvents(
    [splice(10, 0.1)],
    [{ EventType: 'Reflection', distance: 10, loss: 9 }, splice(14.9, 0.4), splice(12, 0.2), splice(8, 0.3)],
    [splice(15.1, 0.5)],
  );
  const { columns, groups } = eventTable(document, 0, quiet);
  expect(columns.map(({ label }) => label)).toEqual(['1310nm A->B', '1550nm A->B', '1625nm A->B']);
  expect(groups.map(lines)).toEqual([
    [
      ['loss', 0.1, 0.2, undefined],
      ['reflectance', undefined, undefined, undefined],
    ],
  ]);
  expect(eventTable(document, 1, quiet).groups.map(({ number }) => number)).toEqual(['1', '2', '3', '4']);
});

it('sets an event against the same one measured from the other end', () => {
  const document = rehydrateCdmFor1_8(otdrDocument({ wavelengthsNm: [1310], directions: ['A->B', 'B->A'] }));
  const losses = (trace: number) =>
    eventTable(document, trace, quiet).groups.map(({ lines: [loss] }) => loss!.values.map(({ value }) => value));
  const [none, ...both] = [
    [undefined, undefined],
    [0.06, 0.051],
    [0.32, 0.272],
    [0.11, 0.093],
    [0.24, 0.204],
  ];
  expect(losses(0)).toEqual([none, ...both, none]);
  expect(losses(1)).toEqual([none, ...both.toReversed(), none]);
});

it('shows no value where none was measured, and judges only what has a verdict', () => {
  const document = withEvents([
    { EventType: 'Splice', distance: 1, Spliceloss: -99999, ReflectionLoss: 0, Totalloss: 0 },
    { EventType: 'Slope', distance: 2, loss: 0.7, Slope: -0.35, slopeThresholdPass: 'FAIL' },
    { EventType: 'Reflection', distance: 3, loss: 1, lossAlarmFailed: true, spliceLossThresholdPass: 'UNKNOWN' },
    { EventType: 'FiberEnd', distance: 4, loss: 20, ReflectionLoss: -14.7, Totalloss: 25 },
  ]);
  const { groups } = eventTable(document, 0, { ...full, showFiberSections: false });
  expect(groups.map(({ number, lines: all }) => [number, ...all.map(({ values: [first] }) => first)])).toEqual([
    ['1', { failed: false }, { failed: false }, { failed: false }],
    ['', { value: 0.7, failed: false }, { value: 0.35, failed: true }, { failed: false }],
    ['2', { value: 1, failed: false }, { failed: false }, { failed: false }],
    ['3', { failed: false }, { value: -14.7, failed: false }, { failed: false }],
  ]);
});

it('adds the hollow fibre to the cumulative losses of a loss profile', () => {
  const document = lossProfileDocument({ wavelengthsNm: [1310] });
  const event = { Slope: 0.5, sectionLength: 1 };
  document.tests[0].results.data.otdrResults!.measuredResults![0]!.eventsDetailed = [
    { ...event, EventType: 'Reflection', EventNature: 'HCF-ADAPTER', distance: 1, Totalloss: 1 },
    { ...event, EventType: 'Splice', distance: 2, loss: 0.25, Totalloss: 1.25 },
    { ...event, EventType: 'Reflection', EventNature: 'HCF-ADAPTER', distance: 30, loss: 0.5, Totalloss: 1.75 },
    { ...event, EventType: 'Splice', distance: 40, Totalloss: 2 },
  ];
  const { columns, groups, hasHcfSpan } = eventTable(document, 0, full);
  expect([columns.map(({ label }) => label), hasHcfSpan]).toEqual([['1310nm A<>B'], true]);
  expect(groups.map((group) => [group.isSection, group.isHcf, lines(group).at(-1)![1]])).toEqual([
    [false, false, 1],
    [true, true, 1.5],
    [false, true, 1.75],
    [true, true, 2.25],
    [false, false, 2.75],
    [false, false, 3],
  ]);
  expect(eventTable(document, 0, quiet).groups.length).toBe(4);
  expect(eventTable(document, 1, quiet).groups.length).toBeGreaterThan(4); // one of the two it was made from
});

it('writes the shortest text and knows what it lacks', () => {
  expect(valueText(0.1, 'loss')).toEqual({ text: '0.1', lacks: '00' });
  expect(valueText(-45.255, 'reflectance')).toEqual({ text: '-45.26', lacks: '0' });
  expect(valueText(-0.0001, 'loss')).toEqual({ text: '0', lacks: '.000' });
});

it('draws the part of a long table that is in view, and keeps the place of the rest', () => {
  const events = Array.from({ length: 300 }, (_, distance) => ({ EventType: 'Splice', distance }));
  const { groups } = eventTable(withEvents(events), 0, quiet); // 52 px each
  const drawn = (top: number) => {
    const { places, above, below } = groupsInView(groups, top, 520);
    return [places[0], places.length, above + 52 * places.length + below];
  };
  expect(drawn(0)).toEqual([0, 16, 15600]);
  expect(drawn(5200)).toEqual([94, 22, 15600]);
  expect(drawn(15600 - 520)).toEqual([284, 16, 15600]);
  expect(drawn(99999)).toEqual([undefined, 0, 15600]); // a shorter table follows: the browser scrolls back
  expect(groupsInView([], 0, 520)).toEqual({ places: [], above: 0, below: 0 });
});
