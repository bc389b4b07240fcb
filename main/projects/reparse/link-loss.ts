import {
  type CDM,
  calculateHcfLinkLossBetweenAdapters,
  isLossProfile,
  OtdrMeasurement,
  rehydrateCdmFor1_8,
} from '#cdm';
import { type StoredParts, storedParts } from '../results/stored-parts.ts';

/** Computes the link loss of a loss profile again. Returns undefined when it has no adapters to measure between. */
export function refreshLinkLoss(json: Uint8Array): StoredParts | undefined {
  const cdm: CDM = JSON.parse(new TextDecoder().decode(json));
  return recalculateLossProfileLinkLoss(cdm) ? storedParts(cdm) : undefined;
}

/**
 * Corrects the link loss of the loss profiles in a document, and returns whether there were any. The one-way tests that
 * they were made from stay as they are: their link loss already includes the attenuation of the fibre.
 */
export function recalculateLossProfileLinkLoss(cdm: CDM): boolean {
  const complete = rehydrateCdmFor1_8(structuredClone(cdm));
  let changed = false;
  for (const [testIndex, test] of cdm.tests.entries()) {
    const completeTest = complete.tests[testIndex];
    if (test.type !== 'OTDR' || !isLossProfile(test.label) || completeTest?.type !== 'OTDR') continue;
    const completeResults = completeTest.results.data.otdrResults?.measuredResults;
    for (const [resultIndex, measured] of (test.results.data.otdrResults?.measuredResults ?? []).entries()) {
      const view = new OtdrMeasurement(completeTest.configuration?.otdrSettings, completeResults?.[resultIndex]);
      const linkLossDb = calculateHcfLinkLossBetweenAdapters(view.normalizedEvents());
      if (linkLossDb === undefined) continue;
      measured.linkLossdB = linkLossDb;
      if (view.fiberLengthKm && view.fiberLengthKm > 0) measured.avgLossPerKm = linkLossDb / view.fiberLengthKm;
      changed = true;
    }
  }
  return changed;
}
