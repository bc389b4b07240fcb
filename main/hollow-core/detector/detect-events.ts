import { addLossProfileBoundaryEvents, combineEventCandidates } from './combine-candidates.ts';
import type { EventInternal } from './event-internal.ts';
import { measureEventLosses } from './event-losses.ts';
import { createFiberSections, validateFiberSections } from './fiber-section.ts';
import { fineTuneEventStartPositions } from './fine-tune.ts';
import { createDetectionPasses } from './passes.ts';
import { DetectionProfile, type HcfDetectorParams } from './profiles.ts';
import { applyQualityFilters } from './quality-filters.ts';
import { initializeSpliceDetection, type OTDRTestInput } from './splice-detection.ts';

/** Returns the events of a trace, in the order of the fibre. */
export function detectEvents(
  otdrTest: OTDRTestInput,
  params: Partial<HcfDetectorParams> = {},
  profile: DetectionProfile = DetectionProfile.HCF_BIDIR,
): EventInternal[] {
  const detection = initializeSpliceDetection(otdrTest, params, profile);
  createDetectionPasses(detection);
  addLossProfileBoundaryEvents(detection);
  const events = combineEventCandidates(detection);
  createFiberSections(detection, events);
  validateFiberSections(detection, events);
  measureEventLosses(detection, events);
  applyQualityFilters(detection, events);
  fineTuneEventStartPositions(detection, events);
  return events;
}
