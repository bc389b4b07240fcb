import type { DistanceUnit } from '#charts/trace/trace';

export const decimals = (value: number, digits: number) => value.toFixed(digits).replace(/^-(?=[0.]+$)/, '');
const units = { km: [1, 3], m: [1000, 2], ft: [3280.84, 1] } as const;
export const formatDistance = (km: number, unit: DistanceUnit) => decimals(km * units[unit][0], units[unit][1]);
