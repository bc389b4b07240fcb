import { ByteWriter } from './byte-writer.ts';
import { eventsAlong, pulseKm, type Acquisition, type FiberLink } from './fiber-link.ts';

export interface SorOptions {
  readonly version: 1 | 2;
  readonly link: FiberLink;
  /** Length of the fibre between the instrument and the link. Distances of events count from its end. */
  readonly launchKm: number;
  /** Length of the fibre inside the instrument. The samples include it, the events don't. */
  readonly frontPanelKm: number;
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
  /** Whether the link was measured from its far end. */
  readonly reverse: boolean;
  readonly seed: number;
  /** Additional blocks, like those of manufacturers. One with the name of a standard block replaces it. */
  readonly blocks: Readonly<Record<string, Uint8Array>>;
}

export const groupIndex = 1.468;

/** One-way travel time in units of 100 ps. */
const travelTime = (km: number) => Math.round((km * 1000 * groupIndex) / 0.0299792458);

export function texts(...values: string[]): Uint8Array {
  const block = new ByteWriter();
  for (const value of values) block.text(value || ' ');
  return block.done();
}

export function generalParams(options: SorOptions): Uint8Array {
  const { version, cableId, fiberId, wavelengthNm, locationA, locationB, launchKm, operator, comment } = options;
  const block = new ByteWriter().characters('EN').bytes(texts(cableId, fiberId));
  if (version === 2) block.u16(652);
  block
    .u16(wavelengthNm)
    .bytes(texts(locationA, locationB, ''))
    .characters('BC')
    .i32(travelTime(launchKm));
  if (version === 2) block.i32(0);
  return block.bytes(texts(operator, comment)).done();
}

export function fixedParams(
  { version, testTime, wavelengthNm, pulseNs, samples, frontPanelKm, reverse }: SorOptions,
  trace: Acquisition,
) {
  const isVersion2 = version === 2;
  const block = new ByteWriter()
    .u32(Date.parse(`${testTime}Z`) / 1000)
    .characters('km')
    .u16(wavelengthNm * 10);
  block.i32(travelTime(trace.startKm + frontPanelKm));
  if (isVersion2) block.i32(0);
  block
    .u16(1)
    .u16(pulseNs)
    .u32(travelTime(trace.stepKm * 10_000))
    .u32(samples);
  block
    .u32(groupIndex * 100_000)
    .u16(-trace.backscatterDb * 10)
    .u32(30_000);
  if (isVersion2) block.u16(150);
  block.i32(travelTime(trace.stepKm * samples + trace.startKm));
  if (isVersion2) block.i32(0);
  block
    .i32(travelTime(frontPanelKm))
    .u16(-trace.noiseFloorDb * 1000)
    .u16(1000)
    .u16(0);
  block.u16(50).u16(65_000).u16(3000);
  if (isVersion2) block.characters(reverse ? 'RT' : 'ST').bytes(new Uint8Array(16));
  return block.done();
}

/** `link` has to include the launch fibre. */
export function keyEvents({ version, link, launchKm }: SorOptions, trace: Acquisition): Uint8Array {
  const events = eventsAlong(link).map((event) => ({ ...event, km: event.km - launchKm }));
  const block = new ByteWriter().u16(events.length);
  const endOf = (km: number) => travelTime(km + 4 * pulseKm(trace));
  const traceEnd = travelTime(trace.startKm + trace.stepKm * (trace.samples - 1) - launchKm);

  events.forEach(({ km, lossDb, reflectanceDb, comment }, i) => {
    const last = i === events.length - 1;
    block
      .u16(i + 1)
      .i32(travelTime(km))
      .i16(i === 0 ? 0 : link.attenuationDbKm * 1000);
    block.i16(Math.round(lossDb * 1000)).i32(Math.round((reflectanceDb ?? 0) * 1000));
    block.characters(`${reflectanceDb === undefined ? 0 : 1}${last ? 'E' : 'F'}9999LS`);
    if (version === 2) {
      const previous = events[i - 1];
      const next = events[i + 1];
      block
        .i32(previous ? endOf(previous.km) : 0)
        .i32(travelTime(km))
        .i32(endOf(km));
      block.i32(next ? travelTime(next.km) : traceEnd).i32(travelTime(km + pulseKm(trace) / 2));
    }
    block.text(comment ?? ' ');
  });

  const linkKm = link.lengthKm - launchKm;
  const end = travelTime(linkKm);
  const totalLossDb = linkKm * link.attenuationDbKm + events.reduce((sum, { lossDb }) => sum + lossDb, 0);
  return block
    .i32(Math.round(totalLossDb * 1000))
    .i32(0)
    .i32(end)
    .u16(returnLoss(link) * 1000)
    .i32(0)
    .i32(end)
    .done();
}

/** Returns the return loss of a link in dB. Each reflection is dimmed on its way there and back. */
function returnLoss({ attenuationDbKm, ...link }: FiberLink): number {
  let passedDb = 0;
  let power = 10 ** -3.2; // backscatter of the whole fibre
  for (const { km, lossDb, reflectanceDb } of eventsAlong({ attenuationDbKm, ...link })) {
    if (reflectanceDb !== undefined) power += 10 ** ((reflectanceDb - 2 * (passedDb + km * attenuationDbKm)) / 10);
    passedDb += lossDb;
  }
  return -10 * Math.log10(power);
}

export function dataPoints(levels: Float64Array): Uint8Array {
  const samples = Uint16Array.from(levels, (level) => Math.round(level * 1000));
  const block = new ByteWriter().u32(samples.length).u16(1).u32(samples.length).u16(1000);
  return block.bytes(new Uint8Array(samples.buffer)).done();
}
