import type { FixedParams, Time } from './blocks.ts';

/** Metres that light travels in 100 ps in vacuum. */
const VACUUM_METRES_PER_TIME = 0.0299792458;

/** Returns the fibre length for a one-way travel time, rounded to centimetres because one unit of time is 2 cm. */
export const metresOf = (time: Time, fixed: FixedParams) => Math.round(exactMetresOf(time, fixed) * 100) / 100;

export const exactMetresOf = (time: Time, { groupIndex }: FixedParams) => (time * VACUUM_METRES_PER_TIME) / groupIndex;
