import type { CDM } from '../document.ts';
import { endEventIn, type EventRecord, eventsBetweenBoundariesIn, startEventIn } from '../views/otdr-event.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import { OtdrCdm } from '../views/otdr-cdm.ts';

type Document = CDM | undefined;
type Events = readonly EventRecord[] | undefined;

const leftOutOfSmallTable = [
  'sectionLength',
  'Slope',
  'Comments',
  'groupNumber',
  'TypeOfMeasurement',
  'MeasurementMethodSlope',
  'pic1',
  'pic2',
  'reflectanceThresholdPass',
  'slopeThresholdPass',
  'spliceLossThresholdPass',
  'eventTestStatus',
];
const leftOutOfSmallDetailedTable = [
  'sectionLength',
  'slope',
  'Comments',
  'TypeOfMeasurement',
  'bEvtUtilisateur',
  'MeasurementMethodSlope',
  'MeasurementMethodRef',
  'reflectanceThresholdPass',
  'slopeThresholdPass',
  'spliceLossThresholdPass',
  'teEvtMethodeMesure',
  'teEvtIncertitude',
];

const without = (events: Events, members: readonly string[]): EventRecord[] | undefined =>
  events?.map((event) => Object.fromEntries(Object.entries(event).filter(([member]) => !members.includes(member))));

function orComplain(events: Events): Events {
  if (!events) console.error('Error: Unable to access events table. CDM structure may be incomplete.');
  return events;
}

/** One value of the measured result of one wavelength, as it is stored; the first result answers for a missing one. */
export class CdmUtilities {
  static measurement(cdm: Document, wavelength = 1550) {
    return new OtdrCdm(cdm).measurement(wavelength);
  }
  static getCommonWavelengths(cdm1: Document, cdm2: Document) {
    return OtdrCdm.getCommonWavelengths(cdm1, cdm2);
  }

  getEventsTable(cdm: Document, wavelength?: number) {
    return orComplain(CdmUtilities.measurement(cdm, wavelength)?.eventsSyncCopy());
  }
  getEventsTableSmall(cdm: Document, wavelength?: number) {
    return without(this.getEventsTable(cdm, wavelength), leftOutOfSmallTable);
  }
  getEventsDetailedTable(cdm: Document, wavelength?: number) {
    const measurement = CdmUtilities.measurement(cdm, wavelength);
    const hasEvents = measurement?.raw?.eventsDetailed ?? measurement?.raw?.events;
    return orComplain(hasEvents && measurement?.events());
  }
  getEventsDetailedTableSmall(cdm: Document, wavelength?: number) {
    return without(this.getEventsDetailedTable(cdm, wavelength), leftOutOfSmallDetailedTable);
  }
  getKeyEventsTable(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.raw?.keyEvents;
  }
  getTraceData(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.raw?.trace;
  }
  getDirection(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.direction;
  }

  getEndOfFiberThrshold(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.endOfFiberThreshold;
  }
  getLaunchCableLength(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.launchCableStart;
  }
  getReceiveCableLength(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.launchCableEnd;
  }
  getRange(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.range;
  }
  getPulseWidth(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.pulseWidth;
  }
  getAveragingTime(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.averagingTimeSec;
  }
  getBackscatterCoef(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.backscatterCoef;
  }
  getIndexOfRefraction(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.indexOfRefraction;
  }
  getResolution(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.resolution;
  }
  /** Metres; the same everywhere on the trace. */
  getResolutionAtLocation(cdm: Document, _index: number, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.resolutionM ?? 0;
  }
  getTimeSpacingUnit(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.timeSpacingUnit;
  }
  getNoiseFloor_dB(cdm: Document, wavelength?: number) {
    return CdmUtilities.measurement(cdm, wavelength)?.noiseFloorDb;
  }

  lookupWavelengthTestIndex(cdm: Document, wavelength: number) {
    return new OtdrCdm(cdm).lookupWavelengthTestIndex(wavelength);
  }
  getDistanceUnits(cdm: Document, wavelength = 1550) {
    return anyTestsOf(cdm)[this.lookupWavelengthTestIndex(cdm, wavelength)]?.results?.data?.otdrResults?.distanceUnits;
  }
  getDescription(cdm: Document, wavelength = 1550) {
    return cdm?.tests?.[this.lookupWavelengthTestIndex(cdm, wavelength)]?.description;
  }

  getStartEvent(events: Events) {
    return startEventIn(events);
  }
  getEndEvent(events: Events) {
    return endEventIn(events);
  }
  getBoundaryEvents(events: Events) {
    return [startEventIn(events), endEventIn(events)] as const;
  }
  getEventsBetweenBoundaries(events: Events, includeBoundaries = false) {
    return eventsBetweenBoundariesIn(events, includeBoundaries);
  }
}
