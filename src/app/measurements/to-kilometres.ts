/** A length as the test stored it; only "ft" means feet. Not a number when there is none. */
export const toKilometres = (length: number | undefined, lengthUnit?: string): number =>
  (Number(length) * (lengthUnit === 'ft' ? 0.3048 : 1)) / 1000;
