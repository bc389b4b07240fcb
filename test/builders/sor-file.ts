import { crc16 } from '../../tracelet/sor/checksum.ts';
import { ByteWriter } from './byte-writer.ts';
import { drawTrace, eventsAlong, pulseKm, type Acquisition, type FiberLink } from './fiber-link.ts';

export interface SorOptions {
  readonly version: 1 | 2;
  readonly link: FiberLink;
  readonly wavelengthNm: number;
  readonly pulseNs: number;
  readonly samples: number;
  readonly testTime: string;
  readonly cableId: string;
  readonly fiberId: string;
  readonly locationA: string;
  readonly locationB: string;
  readonly operator: string;
  readonly comment: string;
  readonly serialNumber: string;
  readonly seed: number;
  /** Further blocks, such as makers add; also to replace one of the usual blocks. */
  readonly blocks: Readonly<Record<string, Uint8Array>>;
}

/** A link of 12 km with two splices, a patch panel and a bend. */
export const sampleLink: FiberLink = {
  lengthKm: 12.4,
  attenuationDbKm: 0.33,
  events: [
    { km: 2.1, lossDb: 0.06 },
    { km: 5.35, lossDb: 0.32, reflectanceDb: -52.3, comment: 'Panel 2' },
    { km: 8.02, lossDb: 0.11 },
    { km: 10.6, lossDb: 0.48, comment: 'Bend' },
  ],
};

const usual: SorOptions = {
  version: 2,
  link: sampleLink,
  wavelengthNm: 1310,
  pulseNs: 100,
  samples: 8000,
  testTime: '2026-03-14T09:26:53',
  cableId: 'C-204',
  fiberId: '7',
  locationA: 'Harbour',
  locationB: 'Mill Lane',
  operator: 'A. Keller',
  comment: '',
  serialNumber: 'DM-10482',
  seed: 1,
  blocks: {},
};

const groupIndex = 1.468;
const timeOf = (km: number) => Math.round((km * 1000 * groupIndex) / 0.0299792458);

/** A standard OTDR record as an instrument would write it. */
export function sorFile(options: Partial<SorOptions> = {}): Uint8Array {
  const all = { ...usual, ...options };
  const stepKm = (all.link.lengthKm * 1.3 + 0.1) / all.samples;
  const acquisition: Acquisition = {
    pulseNs: all.pulseNs,
    groupIndex,
    backscatterDb: -80,
    noiseFloorDb: -30 - 2.5 * Math.log10(all.pulseNs / 100),
    startKm: -0.05,
    stepKm,
    samples: all.samples,
    seed: all.seed,
  };
  const blocks = {
    GenParams: generalParams(all),
    SupParams: texts('Demo Instruments', 'DM-4', all.serialNumber, 'DM-4-SM', 'M-2210', '3.2.1', ''),
    FxdParams: fixedParams(all, acquisition),
    KeyEvents: keyEvents(all, acquisition),
    DataPts: dataPoints(drawTrace(all.link, acquisition)),
    ...all.blocks,
  };
  return sorRecord(all.version, Object.entries(blocks));
}

/** Puts blocks behind their map and the checksum after them. A name may occur several times. */
export function sorRecord(
  version: 1 | 2,
  blocks: readonly (readonly [name: string, content: Uint8Array])[],
): Uint8Array {
  const named = (name: string, content: Uint8Array) =>
    version === 2 ? new ByteWriter().text(name).bytes(content).done() : content;
  const bodies = [...blocks, ['Cksum', new Uint8Array(2)] as const].map(
    ([name, content]) => [name, named(name, content)] as const,
  );
  const mapSize = bodies.reduce((size, [name]) => size + name.length + 7, version === 2 ? 12 : 8);
  const record = new ByteWriter();
  if (version === 2) record.text('Map');
  record
    .u16(version * 100)
    .u32(mapSize)
    .u16(bodies.length + 1);
  for (const [name, body] of bodies)
    record
      .text(name)
      .u16(version * 100)
      .u32(body.length);
  for (const [, body] of bodies) record.bytes(body);

  const bytes = record.done();
  new DataView(bytes.buffer).setUint16(bytes.length - 2, crc16(bytes.subarray(0, -2)), true);
  return bytes;
}

function texts(...values: string[]): Uint8Array {
  const block = new ByteWriter();
  for (const value of values) block.text(value || ' ');
  return block.done();
}

function generalParams(options: SorOptions): Uint8Array {
  const { version, cableId, fiberId, wavelengthNm, locationA, locationB, operator, comment } = options;
  const block = new ByteWriter().characters('EN').bytes(texts(cableId, fiberId));
  if (version === 2) block.u16(652);
  block
    .u16(wavelengthNm)
    .bytes(texts(locationA, locationB, ''))
    .characters('BC')
    .i32(0);
  if (version === 2) block.i32(0);
  return block.bytes(texts(operator, comment)).done();
}

function fixedParams({ version, testTime, wavelengthNm, pulseNs, samples }: SorOptions, trace: Acquisition) {
  const second = version === 2;
  const block = new ByteWriter()
    .u32(Date.parse(`${testTime}Z`) / 1000)
    .characters('km')
    .u16(wavelengthNm * 10);
  block.i32(timeOf(trace.startKm));
  if (second) block.i32(0);
  block
    .u16(1)
    .u16(pulseNs)
    .u32(timeOf(trace.stepKm * 10_000))
    .u32(samples);
  block
    .u32(groupIndex * 100_000)
    .u16(-trace.backscatterDb * 10)
    .u32(30_000);
  if (second) block.u16(150);
  block.i32(timeOf(trace.stepKm * samples + trace.startKm));
  if (second) block.i32(0);
  block
    .i32(0)
    .u16(-trace.noiseFloorDb * 1000)
    .u16(1000)
    .u16(0);
  block.u16(50).u16(65_000).u16(3000);
  if (second) block.characters('ST').bytes(new Uint8Array(16));
  return block.done();
}

function keyEvents({ version, link }: SorOptions, trace: Acquisition): Uint8Array {
  const events = eventsAlong(link);
  const block = new ByteWriter().u16(events.length);
  const endOf = (km: number) => timeOf(km + 4 * pulseKm(trace));
  const traceEnd = timeOf(trace.startKm + trace.stepKm * (trace.samples - 1));

  events.forEach(({ km, lossDb, reflectanceDb, comment }, i) => {
    const last = i === events.length - 1;
    block
      .u16(i + 1)
      .i32(timeOf(km))
      .i16(i === 0 ? 0 : link.attenuationDbKm * 1000);
    block.i16(Math.round(lossDb * 1000)).i32(Math.round((reflectanceDb ?? 0) * 1000));
    block.characters(`${reflectanceDb === undefined ? 0 : 1}${last ? 'E' : 'F'}9999LS`);
    if (version === 2) {
      const previous = events[i - 1];
      const next = events[i + 1];
      block
        .i32(previous ? endOf(previous.km) : 0)
        .i32(timeOf(km))
        .i32(endOf(km));
      block.i32(next ? timeOf(next.km) : traceEnd).i32(timeOf(km + pulseKm(trace) / 2));
    }
    block.text(comment ?? ' ');
  });

  const end = timeOf(link.lengthKm);
  const totalLossDb = link.lengthKm * link.attenuationDbKm + events.reduce((sum, { lossDb }) => sum + lossDb, 0);
  return block
    .i32(Math.round(totalLossDb * 1000))
    .i32(0)
    .i32(end)
    .u16(returnLoss(link) * 1000)
    .i32(0)
    .i32(end)
    .done();
}

/** What comes back from the reflections of a link, each dimmed on its way there and back. */
function returnLoss({ attenuationDbKm, ...link }: FiberLink): number {
  let passedDb = 0;
  let power = 10 ** -3.2; // backscatter of the whole fibre
  for (const { km, lossDb, reflectanceDb } of eventsAlong({ attenuationDbKm, ...link })) {
    if (reflectanceDb !== undefined) power += 10 ** ((reflectanceDb - 2 * (passedDb + km * attenuationDbKm)) / 10);
    passedDb += lossDb;
  }
  return -10 * Math.log10(power);
}

function dataPoints(levels: Float64Array): Uint8Array {
  const samples = Uint16Array.from(levels, (level) => Math.round(level * 1000));
  const block = new ByteWriter().u32(samples.length).u16(1).u32(samples.length).u16(1000);
  return block.bytes(new Uint8Array(samples.buffer)).done();
}
