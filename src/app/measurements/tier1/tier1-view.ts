import type { Tier1Configuration, Tier1Loss, Tier1Test } from '#cdm';
import { toKilometres } from '../to-kilometres.ts';

/** A loss and length test as its view shows it. */
export function tier1View({ configuration, results }: Tier1Test) {
  const { length, lengthTestStatus, optical = [] } = results.data ?? {};
  return {
    lengthKm: toKilometres(length, configuration?.lengthUnit),
    lengthStatus: lengthTestStatus?.toUpperCase(),
    powerReferenceTime: optical[0]?.powerReferenceTime,
    tabs: wavelengths(configuration, optical).map(({ wavelength, upperLimit }) => ({
      wavelength: String(wavelength),
      limitDb: upperLimit,
      rows: optical.filter((row) => String(row.wavelength) === String(wavelength)),
    })),
  };
}

/** Those with a limit; a test without limits still shows what it measured. */
function wavelengths(configuration: Tier1Configuration | undefined, optical: readonly Tier1Loss[]) {
  if (configuration?.lossLimits?.length) return configuration.lossLimits;
  const measured = new Set(optical.map(({ wavelength }) => String(wavelength ?? '--')));
  return [...measured].map((wavelength) => ({ wavelength, upperLimit: undefined }));
}
