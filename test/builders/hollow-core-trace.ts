import { randomNumbers } from './fiber-link.ts';
import { groupIndex, type HollowCoreLink, type Stretch } from './hollow-core-link.ts';

const LIGHT_M_PER_S = 299792458;
/** Backscatter of solid fibre for a pulse of 1 ns, as a share of the power sent. */
const SCATTER_PER_NS = 1e-8;
const FIRST_CONNECTOR_REFLECTANCE_DB = -48;
const DARKEST_DB = 65.535;

const twoWaySeconds = ({ hollow, lengthM }: Stretch) =>
  (2 * lengthM * (hollow ? groupIndex.hollow : groupIndex.solid)) / LIGHT_M_PER_S;
const linear = (db: number) => 10 ** (db / 10);

export interface DrawnTrace {
  /** Levels in dB below the strongest light that the instrument can show, as `drawTrace` returns them. */
  readonly levels: Float64Array;
  /** Seconds between two samples, in which the light travels there and back. */
  readonly deltaT: number;
  readonly noiseFloorDb: number;
}

/** Returns what an instrument at the start of the link records. The last quarter of its range lies behind the fibre. */
export function drawHollowCoreTrace(link: HollowCoreLink, samples: number, seed: number): DrawnTrace {
  const { pulseNs, receiver } = link;
  const fiberS = link.stretches.reduce((sum, stretch) => sum + twoWaySeconds(stretch), 0);
  const deltaT = fiberS / 0.75 / samples;
  const pulseSamples = Math.max(1, Math.round((pulseNs * 1e-9) / deltaT));
  const { returned, farEndPower } = returnedLight(link, samples, deltaT, pulseNs);

  const received = lowPass(movingSum(returned, pulseSamples), pulseSamples / 6);
  const tails = receiver.tails.map(({ share, seconds }) => ({ share, light: lowPass(received, seconds / deltaT) }));
  const noisePower = farEndPower * 10 ** (-receiver.marginDb / 5);
  const random = randomNumbers(seed);
  const noise = () => Math.sqrt(-2 * Math.log(1 - random())) * Math.cos(2 * Math.PI * random());
  const levels = received.map((light, i) => {
    const power = tails.reduce((sum, tail) => sum + tail.share * tail.light[i]!, light) + noisePower * noise();
    return power > 0 ? Math.min(Math.max(-5 * Math.log10(power), 0), DARKEST_DB) : DARKEST_DB;
  });
  return { levels, deltaT, noiseFloorDb: 5 * Math.log10(2.05 * noisePower) }; // 98 % of the noise lies below
}

/** Returns the light that an infinitely short pulse would send back, sample by sample. */
function returnedLight(link: HollowCoreLink, samples: number, deltaT: number, pulseNs: number) {
  const { stretches, joints } = link;
  const returned = new Float64Array(samples);
  const scattered = SCATTER_PER_NS * deltaT * 1e9;
  let startS = 0;
  let lossDb = 0;
  let farEndPower = 0;
  const reflect = (reflectanceDb = -Infinity) => {
    returned[Math.round(startS / deltaT)]! += linear(reflectanceDb - 2 * lossDb);
  };

  reflect(FIRST_CONNECTOR_REFLECTANCE_DB);
  stretches.forEach((stretch, index) => {
    const endS = startS + twoWaySeconds(stretch);
    const { gas, attenuationDbKm, lengthM } = stretch;
    for (let i = Math.round(startS / deltaT); i < Math.min(Math.round(endS / deltaT), samples); i++) {
      const metres = (lengthM * (i * deltaT - startS)) / (endS - startS);
      const gasDb = gas
        ? gas.startDb * Math.exp(-metres / gas.fadesM) + gas.endDb * Math.exp((metres - lengthM) / gas.fadesM)
        : 0;
      const levelDb = stretch.scatterDb + gasDb - lossDb - (attenuationDbKm * metres) / 1000;
      returned[i]! += scattered * 10 ** (levelDb / 5);
    }
    lossDb += (attenuationDbKm * lengthM) / 1000;
    if (stretch.hollow) farEndPower = SCATTER_PER_NS * pulseNs * 10 ** ((stretch.scatterDb - lossDb) / 5);
    startS = endS;
    const joint = joints[index];
    reflect(joint ? joint.reflectanceDb : link.endReflectanceDb);
    lossDb += joint?.lossDb ?? 0;
  });
  return { returned, farEndPower };
}

function movingSum(light: Float64Array, window: number): Float64Array {
  let sum = 0;
  return light.map((value, i) => {
    sum += value - (light[i - window] ?? 0);
    return sum;
  });
}

/** Smooths the light like a receiver that follows it with a delay of `samples`. */
function lowPass(light: Float64Array, samples: number): Float64Array {
  const keep = Math.exp(-1 / samples);
  let level = 0;
  return light.map((value) => {
    level = keep * level + (1 - keep) * value;
    return level;
  });
}
