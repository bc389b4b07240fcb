/** Returns the usual loss, for fibre that is too short to be measured. Up to 1300 nm, assumes multimode fibre. */
export function usualDbPerKm(wavelengthNm = Infinity): number {
  if (wavelengthNm > 1300) return 0.25;
  return wavelengthNm < 1000 ? 2.7 : 0.7;
}
