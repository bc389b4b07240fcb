/*
 * Turns pairs of one-way OTDR tests into a loss profile document. The tests are first expanded,
 * because each profile copies a trace and an event table that the stored form lacks, and the
 * finished document is then brought back into stored form.
 */
import type { CDM, MeasuredResult, OtdrTest } from '#cdm';
import { rehydrateCdmFor1_8, storedForm } from '#cdm';
import { otdrDocument, type OtdrOptions } from './otdr-document.ts';
import { wholeResults } from './whole-result.ts';

/** Returns a hollow-core loss profile: for each wavelength the profile, then the two one-way tests it was made from. */
export function lossProfileDocument(options: Partial<OtdrOptions> = {}): CDM<OtdrTest> {
  const document = rehydrateCdmFor1_8(otdrDocument({ directions: ['A->B', 'B->A'], launchKm: 0.5, ...options }));
  // Tests alternate between A->B and B->A, so each even index starts a new wavelength: A, B, A, B
  // becomes profile, A, B, profile, A, B. This relies on exactly two directions.
  const [first, ...others] = document.tests.flatMap((test, index) => (index % 2 ? [test] : [profileOf(test), test]));
  return storedForm({ ...document, tests: [first!, ...others] });
}

/**
 * Everything measured comes from the one test passed in, the A->B one; the average loss is a fixed
 * figure.
 */
function profileOf(test: OtdrTest): OtdrTest {
  const [measured] = wholeResults(test);
  const profile: MeasuredResult = {
    wavelengthNm: measured?.wavelengthNm,
    direction: 'BiDi',
    fiberLengthM: measured?.fiberLengthM,
    linkLossdB: measured?.linkLossdB,
    avgLossPerKm: 0.31,
    trace: measured?.trace,
    eventsDetailed: measured?.eventsDetailed?.map((event) => ({
      ...event,
      EventNature: event.EventType === 'Launch_Cable' || event.EventType === 'FiberEnd' ? 'HCF-ADAPTER' : 'SPLICE',
    })),
  };
  return {
    ...test,
    label: 'loss profile',
    results: { ...test.results, data: { otdrResults: { distanceUnits: 'km', measuredResults: [profile] } } },
  };
}
