import type { FiberLink } from './fiber-link.ts';

export type OtdrDirection = 'A->B' | 'B->A';

const attenuationDbKm: Readonly<Record<number, number>> = { 1310: 0.33, 1490: 0.23, 1550: 0.19, 1625: 0.21 };

/** Returns a link as measured at one wavelength from one end. Splices and bends lose more light at long wavelengths. */
export function linkAt(link: FiberLink, wavelengthNm: number, direction: OtdrDirection): FiberLink {
  const bending = wavelengthNm > 1500 ? 1 + (wavelengthNm - 1500) / 120 : 1;
  const events = link.events.map((event) => ({
    ...event,
    lossDb: event.reflectanceDb === undefined ? event.lossDb * bending : event.lossDb,
  }));
  const view = { ...link, attenuationDbKm: attenuationDbKm[wavelengthNm] ?? link.attenuationDbKm, events };
  if (direction === 'A->B') return view;
  const turned = events.map((event) => ({ ...event, km: link.lengthKm - event.km, lossDb: event.lossDb * 0.85 }));
  return { ...view, events: turned.reverse() };
}

/** Returns all that the instrument sees: the launch fibre, its connector and the link. */
export function behindLaunchFiber(link: FiberLink, launchKm: number): FiberLink {
  if (!launchKm) return link;
  const events = link.events.map((event) => ({ ...event, km: event.km + launchKm }));
  const connector = { km: launchKm, lossDb: 0.2, reflectanceDb: -50 };
  return { ...link, lengthKm: link.lengthKm + launchKm, events: [connector, ...events] };
}
