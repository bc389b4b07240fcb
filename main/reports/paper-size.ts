/** By the standard for locales; everywhere else it is A4. */
const letterRegions = 'BZ CA CL CO CR GT MX NI PA PH PR SV US VE'.split(' ');

/** The paper of the company's country, else of the region that the computer is set to. */
export function paperSize(country?: string): 'A4' | 'Letter' {
  const region = country || new Intl.Locale(Intl.DateTimeFormat().resolvedOptions().locale).region;
  return letterRegions.includes(region ?? '') ? 'Letter' : 'A4';
}
