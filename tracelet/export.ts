import {
  isLossProfile,
  OtdrMeasurement,
  refrIndexOf,
  type CDM,
  type CdmTest,
  type MeasuredResult,
  type OtdrNode,
  type RawResult,
} from '#cdm';
import { computeCdmCheckSum } from './checksum.ts';
import { packTrace } from './pack-trace.ts';

/** Returns a copy of a result for a file. It is small, has a checksum, and lacks what only Lumatrace uses. */
export function cdmExportStrip(cdm: CDM): CDM {
  const { _docId, checkSum: _, ...body } = cdm;
  const [first, ...others] = cdm.tests;
  const exported: CDM = { ...body, tests: [exportTest(first), ...others.map(exportTest)] };
  return { ...exported, checkSum: computeCdmCheckSum(exported) };
}

function exportTest(test: CdmTest): CdmTest {
  if (test.type === 'OTDR') {
    // A loss profile is computed, so readers can't rebuild its events and its trace from packed data.
    const canPack = test.schemaVersion === '1.8.0' && !isLossProfile(test.label);
    return exportNode(test, canPack, false);
  }
  const sequence = test.type === 'ravlin' ? test.results.data.ravlSeqTests : undefined;
  if (test.type !== 'ravlin' || !sequence?.OTDR) return test;
  const ravlSeqTests = { ...sequence, OTDR: exportNode(sequence.OTDR, true, true) };
  return { ...test, results: { ...test.results, data: { ...test.results.data, ravlSeqTests } } };
}

/**
 * Readers find the packed trace of a combined test by its index, but that of an OTDR test by its wavelength. In an OTDR
 * test, a second result with the same wavelength would get the trace of the first, so it keeps its points too.
 */
function exportNode<Node extends OtdrNode>(node: Node, canPack: boolean, isFoundByIndex: boolean): Node {
  const otdrResults = node.results?.data?.otdrResults;
  const measuredResults = otdrResults?.measuredResults;
  if (!measuredResults) return node;

  const storedTraces = otdrResults.rawResults ?? [];
  const packedTraces = canPack
    ? measuredResults.map((_, i) => packedTrace(node, measuredResults, i, storedTraces))
    : [];
  const isPacked = packedTraces.length > 0 && packedTraces.every((packed) => packed !== undefined);
  const wavelengths = measuredResults.map(({ wavelengthNm }) => wavelengthNm);
  const results = {
    ...otdrResults,
    rawResults: isPacked ? packedTraces : otdrResults.rawResults,
    measuredResults: measuredResults.map((measured, i) => {
      const { direction, traceFromInstrument: _, ...stripped } = measured;
      const isFound = isPacked && (isFoundByIndex || wavelengths.indexOf(measured.wavelengthNm) === i);
      const trace = isFound ? undefined : fiberTrace(node, measured);
      const exported = { ...stripped, trace, lzDirection: direction ?? measured.lzDirection };
      return isPacked ? withoutRebuilt(exported) : exported;
    }),
  };
  return { ...node, results: { ...node.results, data: { ...node.results?.data, otdrResults: results } } };
}

/** Returns the packed trace that is stored with a result. When there is none, packs the points of the result. */
function packedTrace(
  node: OtdrNode,
  measuredResults: readonly MeasuredResult[],
  index: number,
  storedTraces: readonly RawResult[],
): RawResult | undefined {
  const measured = measuredResults[index]!;
  const { wavelengthNm } = measured;
  const atSameIndex = storedTraces.length === measuredResults.length ? storedTraces[index] : undefined;
  if (atSameIndex?.wavelengthNm === wavelengthNm) return atSameIndex;
  const refrIndex = refrIndexOf(node, measured);
  if (!measured.trace || !refrIndex) return storedTraces.find((stored) => stored.wavelengthNm === wavelengthNm);
  const launchM = measured.traceFromInstrument
    ? 0
    : (node.configuration?.otdrSettings?.launchCable?.startDistance ?? 0);
  return packTrace(measured.trace, wavelengthNm, refrIndex, launchM / 1000);
}

/**
 * Returns the points of a trace, counted from the start of the fibre, though packed traces count from the instrument.
 */
function fiberTrace({ configuration }: OtdrNode, measured: MeasuredResult) {
  const { startKm } = new OtdrMeasurement(configuration?.otdrSettings, measured);
  return startKm ? measured.trace?.map(({ x, y }) => ({ x: x - startKm, y })) : measured.trace;
}

/** Leaves out the tables that readers can rebuild from the rest. */
function withoutRebuilt(measured: MeasuredResult): MeasuredResult {
  const { eventsDetailed, keyEvents, ...rest } = measured;
  return {
    ...rest,
    ...((measured.eventsEdited || !measured.events) && { eventsDetailed }),
    ...(!measured.lzViewData && { keyEvents }),
  };
}
