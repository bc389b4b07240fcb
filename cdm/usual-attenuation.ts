/** The usual loss, for fibre too short to be measured. Wavelengths up to 1300 nm are those of multimode fibre. */
export function usualDbPerKm(wavelengthNm = Infinity): number {
  if (wavelengthNm > 1300) return 0.25;
  return wavelengthNm < 1000 ? 2.7 : 0.7;
}
