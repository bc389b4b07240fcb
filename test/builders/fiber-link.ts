/** A connector, splice or bend on a fibre. Splices and bends have no reflectance. */
export interface LinkEvent {
  readonly km: number;
  readonly lossDb: number;
  readonly reflectanceDb?: number;
  readonly comment?: string;
}

/** A fibre from the connector of the instrument to its end, with its values at one wavelength. */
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
const firstConnector: LinkEvent = { km: 0, lossDb: 0, reflectanceDb: -48 };
const startLevelDb = 8;

export const pulseKm = ({ pulseNs, groupIndex }: Acquisition) => (pulseNs * kmPerNs) / groupIndex / 2;

/** Returns the events that an instrument would list, from its own connector to the end of the fibre. */
export function eventsAlong({ lengthKm, events, endReflectanceDb = -14.7 }: FiberLink): LinkEvent[] {
  return [firstConnector, ...events, { km: lengthKm, lossDb: 0, reflectanceDb: endReflectanceDb }];
}

/**
 * Returns the levels of a trace, in dB below the strongest light that the instrument can show: backscatter that falls
 * along the fibre, steps as long as the pulse, reflections whose tails hide what lies behind them, and noise.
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
      // instruments place an event at the last sample before the light rises
      if (reflectanceDb === undefined || km < eventKm + stepKm / 2 || km > eventKm + 25 * pulse) continue;
      const tail = Math.exp(-Math.max(km - eventKm - pulse, 0) / (0.8 * pulse));
      reflected += powerOf(level) * 10 ** ((reflectanceDb - scatterDb) / 10) * tail;
    }
    const power = scatter + reflected + noisePower * (noise() + noise() + noise() + noise() - 2) * 1.7;
    return power > 0 ? Math.min(Math.max(-5 * Math.log10(power), 0), 65.535) : 65.535;
  });
}

/** The light passes the fibre twice, but levels count one way: a tenth of the power is 5 dB. */
const powerOf = (levelDb: number) => 10 ** (-levelDb / 5);

/** Returns a generator of random numbers from 0 to 1 (mulberry32). The same seed always gives the same numbers. */
export function randomNumbers(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}
