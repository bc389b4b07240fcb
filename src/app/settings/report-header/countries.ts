import { getCountryCallingCode, type CountryCode } from 'libphonenumber-js/max';

// prettier-ignore
const names: Readonly<Record<string, string>> = {
  AF: 'Afghanistan', AL: 'Albania', DZ: 'Algeria', AD: 'Andorra', AO: 'Angola', AR: 'Argentina', AM: 'Armenia',
  AU: 'Australia', AT: 'Austria', AZ: 'Azerbaijan', BD: 'Bangladesh', BE: 'Belgium', BR: 'Brazil', BG: 'Bulgaria',
  CA: 'Canada', CN: 'China', CO: 'Colombia', HR: 'Croatia', DK: 'Denmark', EG: 'Egypt', EE: 'Estonia', FI: 'Finland',
  FR: 'France', DE: 'Germany', GR: 'Greece', HK: 'Hong Kong', HU: 'Hungary', IS: 'Iceland', IN: 'India',
  ID: 'Indonesia', IR: 'Iran', IQ: 'Iraq', IE: 'Ireland', IL: 'Israel', IT: 'Italy', JP: 'Japan', KE: 'Kenya',
  KW: 'Kuwait', MY: 'Malaysia', MX: 'Mexico', NP: 'Nepal', NL: 'Netherlands', NZ: 'New Zealand', NG: 'Nigeria',
  NO: 'Norway', OM: 'Oman', PK: 'Pakistan', PH: 'Philippines', PL: 'Poland', PT: 'Portugal', QA: 'Qatar',
  RO: 'Romania', RU: 'Russia', SA: 'Saudi Arabia', SG: 'Singapore', ZA: 'South Africa', KR: 'South Korea', ES: 'Spain',
  LK: 'Sri Lanka', SE: 'Sweden', CH: 'Switzerland', TH: 'Thailand', TR: 'Turkey', UA: 'Ukraine',
  AE: 'United Arab Emirates', GB: 'United Kingdom', US: 'United States', VN: 'Vietnam', YE: 'Yemen', ZM: 'Zambia',
  ZW: 'Zimbabwe',
};

/** The countries whose phone numbers can be checked, sorted by their English names. */
export const countries = Object.entries(names).map(([iso, name]) => ({
  name,
  iso,
  dialCode: `+${getCountryCallingCode(iso as CountryCode)}`,
}));

/** Returns the calling code of a country, "+33" for "FR". Empty for no country, and for one that isn't in the list. */
export const dialCodeOf = (country: string): string => countries.find(({ iso }) => iso === country)?.dialCode ?? '';
