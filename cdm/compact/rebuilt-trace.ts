/**
 * Marks a measured result whose trace was rebuilt from compressed samples, which begin at the instrument and not at the
 * fibre. A symbol survives `{ ...result }` and never reaches JSON.
 */
export const rebuiltTrace = Symbol('rebuiltTrace');
