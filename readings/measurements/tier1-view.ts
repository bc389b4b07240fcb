import type { Tier1Configuration, Tier1Loss, Tier1Test } from '#cdm';
import { toKilometres } from '../length-in-metres.ts';

/** A loss and length test as its view shows it. */
export function tier1View({ configuration, results }: Tier1Test) {
  const losses = results.data?.optical ?? [];
  return {
    lengthKm: toKilometres(results.data?.length, configuration?.lengthUnit),
    lengthStatus: results.data?.lengthTestStatus?.toUpperCase(),
    powerReferenceTime: losses[0]?.powerReferenceTime,
    tabs: limits(configuration, losses).map((limit) => ({
      wavelength: wavelengthOf(limit),
      limitDb: limit.upperLimit,
      rows: losses.filter((loss) => wavelengthOf(loss) === wavelengthOf(limit)),
    })),
  };
}

/** Some instruments write it as a number, some as a text. */
const wavelengthOf = ({ wavelength }: Pick<Tier1Loss, 'wavelength'>) => String(wavelength ?? '--');

/** One for each wavelength; a test without limits still shows what it measured. */
function limits(
  configuration: Tier1Configuration | undefined,
  losses: readonly Tier1Loss[],
): readonly { wavelength: number | string; upperLimit?: number }[] {
  if (configuration?.lossLimits?.length) return configuration.lossLimits;
  return [...new Set(losses.map(wavelengthOf))].map((wavelength) => ({ wavelength }));
}
