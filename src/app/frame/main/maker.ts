/** The maker's pages on the web. */
const site = 'https://lumatrace.example';

export const ownershipNotice = '© 2026 Lumatrace';
export const makerLinks = [
  { label: $localize`Legal`, address: `${site}/legal` },
  { label: $localize`Technical Assistance`, address: `${site}/support` },
  { label: $localize`Privacy Policy`, address: `${site}/privacy` },
  { label: $localize`Corporate Home`, address: site },
];
