/** What lies on a fibre: an event without reflectance is a splice or a bend. */
export interface LinkEvent {
  readonly km: number;
  readonly lossDb: number;
  readonly reflectanceDb?: number;
  readonly comment?: string;
}

/** A fibre as one wavelength sees it, from the instrument's socket to its end. */
export interface FiberLink {
  readonly lengthKm: number;
  readonly attenuationDbKm: number;
  readonly events: readonly LinkEvent[];
  readonly endReflectanceDb?: number;
}

export interface Acquisition {
  readonly pulseNs: number;
  readonly groupIndex: number;
  /** Backscatter of a pulse of 1 ns. */
  readonly backscatterDb: number;
  readonly noiseFloorDb: number;
  readonly startKm: number;
  readonly stepKm: number;
  readonly samples: number;
  readonly seed: number;
}

const kmPerNs = 0.000299792458;
const socket: LinkEvent = { km: 0, lossDb: 0, reflectanceDb: -48 };
const startLevelDb = 8;

export const pulseKm = ({ pulseNs, groupIndex }: Acquisition) => (pulseNs * kmPerNs) / groupIndex / 2;

/** Every event an instrument would list, from its socket to the end of the fibre. */
export function eventsAlong({ lengthKm, events, endReflectanceDb = -14.7 }: FiberLink): LinkEvent[] {
  return [socket, ...events, { km: lengthKm, lossDb: 0, reflectanceDb: endReflectanceDb }];
}

/**
 * The levels an instrument would draw, in dB below its strongest light: backscatter that falls along the fibre, steps as
 * long as the pulse, reflections with the tail that makes a dead zone, and noise that swallows what lies beyond the end.
 */
export function drawTrace(link: FiberLink, acquisition: Acquisition): Float64Array {
  const { startKm, stepKm, samples, seed, noiseFloorDb } = acquisition;
  const events = eventsAlong(link);
  const pulse = pulseKm(acquisition);
  const scatterDb = acquisition.backscatterDb + 10 * Math.log10(acquisition.pulseNs);
  const noise = randomNumbers(seed);
  const noisePower = powerOf(-noiseFloorDb) / 2;

  return Float64Array.from({ length: samples }, (_, i) => {
    const km = startKm + i * stepKm;
    let level = startLevelDb + link.attenuationDbKm * km;
    for (const event of events) level += event.lossDb * Math.min(Math.max((km - event.km) / pulse, 0), 1);
    const scatter = km < 0 || km > link.lengthKm + stepKm / 2 ? 0 : powerOf(level);

    let reflected = 0;
    for (const { km: eventKm, reflectanceDb } of events) {
      // an event lies where the trace still is the fibre's: at the sample before the light rises
      if (reflectanceDb === undefined || km < eventKm + stepKm / 2 || km > eventKm + 25 * pulse) continue;
      const tail = Math.exp(-Math.max(km - eventKm - pulse, 0) / (0.8 * pulse));
      reflected += powerOf(level) * 10 ** ((reflectanceDb - scatterDb) / 10) * tail;
    }
    const power = scatter + reflected + noisePower * (noise() + noise() + noise() + noise() - 2) * 1.7;
    return power > 0 ? Math.min(Math.max(-5 * Math.log10(power), 0), 65.535) : 65.535;
  });
}

/** Light goes there and back, so a decade of power is 5 dB of a one-way level. */
const powerOf = (levelDb: number) => 10 ** (-levelDb / 5);

/** The same numbers from 0 to 1 for the same seed (mulberry32). */
export function randomNumbers(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}
