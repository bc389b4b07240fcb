/*
 * Turns the joints of a link into the event table an OTDR stores. `typedEvents` first adds the
 * connector at the instrument, the end of the launch cable and the end of the fibre; `otdrEvents`
 * then walks the list once, carrying the cumulative loss from event to event. The link's events
 * must come in ascending distance, because nothing here sorts them and each section is measured
 * from the previous event.
 */
import type { CdmEvent } from '#cdm';
import type { FiberLink, LinkEvent } from './fiber-link.ts';

interface Measuring {
  readonly launchKm: number;
  /** The joint between the launch cable and the link. */
  readonly launchEnd?: Pick<LinkEvent, 'lossDb' | 'reflectanceDb'>;
  readonly pulseKm: number;
  readonly stepKm: number;
  readonly samples: number;
  readonly spliceLossLimitDb: number;
}

interface TypedEvent extends LinkEvent {
  readonly eventType: string;
}

const round = (value: number) => Number(value.toFixed(3));

/** Returns the events of a link as an instrument stores them, in order, with the indices of their samples. */
export function otdrEvents(link: FiberLink, measuring: Measuring): CdmEvent[] {
  const { launchKm, launchEnd, pulseKm, stepKm, samples, spliceLossLimitDb } = measuring;
  // Distances count from the end of the launch cable but samples from the instrument, hence the
  // shift. With no launch cable and steps of 3.875 m, 2.1 km is sample 542. Results are held
  // within the trace, as the recovery zone of the last event may reach beyond it.
  const sampleAt = (km: number) => Math.min(Math.max(Math.round((km + launchKm) / stepKm), 0), samples - 1);
  const endOf = (km: number) => km + 4 * pulseKm; // the instrument needs a few pulses to recover
  const events = typedEvents(link, measuring);
  let cumulativeDb = 0;

  return events.map(({ km, lossDb, reflectanceDb, eventType }, index) => {
    const previous = events[index - 1];
    const next = events[index + 1];
    const sectionKm = previous ? km - previous.km : 0;
    const hasLoss = eventType !== 'First Connector' && eventType !== 'Fiber End';
    // Loss up to the start of the link is left out, apart from that of a given `launchEnd`. From
    // there each event adds its section and its own loss: 2.1 km at 0.33 dB/km and a splice of
    // 0.06 dB make 0.753 dB.
    if (km <= 0) cumulativeDb = km < 0 ? 0 : (launchEnd?.lossDb ?? 0);
    else cumulativeDb += sectionKm * link.attenuationDbKm + (hasLoss ? lossDb : 0);
    const lossLimitDb = eventType === 'Splice' ? spliceLossLimitDb : 0.5;
    // A loss equal to the limit still passes, and so does a negative one, which is an apparent
    // gain.
    const lossAlarmFailed = hasLoss && lossDb > lossLimitDb;
    const verdict = lossAlarmFailed ? 'fail' : 'pass';
    return {
      id: index + 1,
      idQmv: index + 1,
      eventType,
      distanceM: round(km * 1000),
      sectionLengthM: round(sectionKm * 1000),
      ...(hasLoss && { sectionLossdB: round(lossDb), lossdB: round(lossDb) }),
      ...(reflectanceDb !== undefined && { reflectancedB: reflectanceDb }),
      ...(sectionKm >= 0.4 && { slopedBkm: link.attenuationDbKm }),
      cumulativeLossdB: round(cumulativeDb),
      groupNumber: -1,
      lossAlarmFailed,
      reflAlarmFailed: false,
      slopeAlarmFailed: false,
      eventTestStatus: hasLoss ? verdict : 'none',
      lzData: {
        lossdB: round(lossDb),
        cumulativeLossdB: round(cumulativeDb),
        slopedBkm: sectionKm ? link.attenuationDbKm : null,
        endPrev: previous ? sampleAt(endOf(previous.km)) : 0,
        startCurrent: sampleAt(km),
        endCurrent: sampleAt(endOf(km)),
        startNext: next ? sampleAt(next.km) : samples - 1,
        peakPoint: sampleAt(km + pulseKm / 2),
        typeOfMeasurement: 0,
        measurementMethodSlope: 0,
        measurementMethodRef: 0,
      },
    };
  });
}

function typedEvents(link: FiberLink, { launchKm, launchEnd: joint }: Measuring): TypedEvent[] {
  const firstConnector = { km: -launchKm, lossDb: 0, reflectanceDb: -48, eventType: 'First Connector' };
  // A given joint replaces the default loss and reflectance, but `km` and `eventType` come after
  // it and stay fixed.
  const launchEnd = { lossDb: 0.2, reflectanceDb: -50, ...joint, km: 0, eventType: 'Link' };
  const inside = link.events.map((event) => ({
    ...event,
    eventType: event.reflectanceDb === undefined ? 'Splice' : 'Reflection',
  }));
  const end = { km: link.lengthKm, lossDb: 0, reflectanceDb: link.endReflectanceDb ?? -14.7, eventType: 'Fiber End' };
  // Without a launch cable the first connector is itself at zero, so no second event is placed
  // there.
  return [firstConnector, ...(launchKm ? [launchEnd] : []), ...inside, end];
}
