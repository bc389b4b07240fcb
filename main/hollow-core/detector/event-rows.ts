import type { DetailedEvent } from '#cdm';
import type { EventInternal } from './event-internal.ts';
import { type LsaResult, lsaValue } from './line-fit.ts';
import { DetectionProfile } from './profiles.ts';
import type { OTDRTestInput } from './splice-detection.ts';

/** Adapters and splices that lose more than this fail, dB. */
export const HCF_ADAPTOR_LOSS_THRESHOLD = 1.5;
export const SPLICE_LOSS_THRESHOLD = 0.25;
const MAX_SPLICE_DB = 5;

type Measured = Pick<OTDRTestInput, 'trace' | 'launchCableUsed'>;

/** Converts detected events to the event table of a document. */
export function convertEventsToCdm(
  otdrTest: Measured,
  events: readonly EventInternal[],
  profile: DetectionProfile,
): DetailedEvent[] {
  const { x: km } = otdrTest.trace;
  const kmOf = ({ positionIdx }: EventInternal) => km[Math.min(positionIdx, km.length - 1)]!;
  const isLossProfile = profile === DetectionProfile.HCF_BIDIR || profile === DetectionProfile.SMF_BIDIR;
  const firstAdapter = events.findIndex(({ attributes }) => attributes);
  let totalDb = 0;

  return events.map((event, index) => {
    const previous = events[index - 1];
    const next = events[index + 1];
    const distance = kmOf(event);
    const loss = event.loss || 0;
    if (index >= firstAdapter) totalDb += loss; // cables and their connectors aren't part of the link
    const EventNature = determineEventNature(event);
    return {
      eventId: index + 1,
      distance,
      ...(previous && { sectionLength: distance - kmOf(previous) }),
      Slope: previous ? slopeBetween(previous, event, km) : null,
      Spliceloss: loss,
      loss,
      Totalloss: totalDb,
      // In a loss profile the peaks of both directions cancel each other, so their height means nothing.
      ReflectionLoss: isLossProfile || Number.isNaN(event.rlPeak) ? null : event.rlPeak,
      EventType: getEventDescription(event, index, events.length, profile, otdrTest.launchCableUsed),
      EventNature,
      EndPrev: previous?.endIdx ?? 0,
      StartCurrent: event.startIdx,
      EndCurrent: event.endIdx,
      StartNext: next?.startIdx ?? km.length - 1,
      PeakPoint: event.positionIdx,
      reflectanceThresholdPass: 'UNKNOWN',
      slopeThresholdPass: 'PASS',
      spliceLossThresholdPass: lossVerdict(event.loss, distance, EventNature),
      global_verdict: 'UNKNOWN',
      Comments: '',
      groupNumber: -1,
      TypeOfMeasurement: 0,
      MeasurementMethodSlope: 0,
      MeasurementMethodRef: 0,
    };
  });
}

/**
 * Returns the slope in dB/km, negative where the level falls. A long section has a fitted line at each end. The slope
 * is then that between the middles of both lines.
 */
function slopeBetween(previous: EventInternal, event: EventInternal, km: Float64Array): number | null {
  const firstLine = previous.nextFiber?.lsa;
  const lastLine = event.previousFiber?.lsa;
  if (!firstLine || !lastLine) return null;
  const sampleKm = km[1]! - km[0]!;
  if (firstLine === lastLine) return lastLine.slope / sampleKm;
  const start = middleOf(firstLine);
  const end = middleOf(lastLine);
  return (lsaValue(lastLine, end) - lsaValue(firstLine, start)) / ((end - start) * sampleKm);
}

const middleOf = ({ startIndex, endIndex }: LsaResult) => (startIndex + endIndex) / 2;

export function determineEventNature({ attributes, rlPeak, loss }: EventInternal): string {
  if (attributes) return 'HCF-ADAPTER';
  if (!Number.isNaN(rlPeak)) return 'REFLECTION';
  return loss < 0 ? 'GAIN' : 'SPLICE';
}

function lossVerdict(loss: number, distance: number, nature: string): 'PASS' | 'FAIL' | 'UNKNOWN' {
  if (Number.isNaN(loss) || distance < 0) return 'UNKNOWN';
  const limits: Readonly<Record<string, number>> = {
    'HCF-ADAPTER': HCF_ADAPTOR_LOSS_THRESHOLD,
    SPLICE: SPLICE_LOSS_THRESHOLD,
  };
  return loss > (limits[nature] ?? Infinity) ? 'FAIL' : 'PASS';
}

/** Returns the type of an event. Event icons have the same names. */
export function getEventDescription(
  { attributes, isBidiEndBoundary, loss, rlPeak }: EventInternal,
  index: number,
  count: number,
  profile: DetectionProfile,
  launchCableUsed?: boolean,
): string {
  const hasPeak = !Number.isNaN(rlPeak);
  if (isBidiEndBoundary) return 'HCF_Adaptor_H2S';
  if (attributes) return 'HCF_Adaptor_S2H';
  if (index === 0) {
    if (profile === DetectionProfile.HCF_BIDIR && launchCableUsed === false) return 'ConnectorOtdr';
    return hasPeak ? 'First_Connect' : 'Launch_Cable';
  }
  if (index === count - 1) return hasPeak ? 'Receive_Cable' : 'FiberEnd';
  if (Math.abs(loss) > MAX_SPLICE_DB) return loss > 0 ? 'HCF_Adaptor_S2H' : 'HCF_Adaptor_H2S';
  if (hasPeak) return loss > 0.3 ? 'ConnectorOtdr' : 'Splice';
  if (Number.isNaN(loss)) return 'Unknown';
  return loss < -0.1 ? 'Bend' : 'Splice';
}
