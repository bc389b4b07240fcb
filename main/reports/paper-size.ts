/** Regions that use Letter according to the Unicode locale data. All others use A4. */
const letterRegions = 'BZ CA CL CO CR GT MX NI PA PH PR SV US VE'.split(' ');

/** Returns the usual paper size of a country, by default of the region that the computer is set to. */
export function paperSize(country?: string): 'A4' | 'Letter' {
  const region = country || new Intl.Locale(Intl.DateTimeFormat().resolvedOptions().locale).region;
  return letterRegions.includes(region ?? '') ? 'Letter' : 'A4';
}
