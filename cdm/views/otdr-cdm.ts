import type { CDM } from '../document.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import type { OtdrNode } from '../results/otdr.ts';
import { OtdrMeasurement } from './otdr-measurement.ts';

type Wavelength = number | string | undefined;

const sameWavelength = (a: Wavelength, b: Wavelength) => Number(a) === Number(b);

const measuredResults = (node: OtdrNode | undefined) => node?.results?.data?.otdrResults?.measuredResults ?? [];

/** Returns the wavelength of each test's first measured result. */
const firstWavelengths = (cdm: CDM | undefined) =>
  anyTestsOf(cdm).map((node) => new OtdrMeasurement(undefined, measuredResults(node)[0]).wavelengthNm);

/** Reads an OTDR document, or the OTDR test inside a combined one, without copying anything. */
export class OtdrCdm {
  readonly raw: CDM | undefined;
  readonly nodes: readonly (OtdrNode | undefined)[];

  constructor(cdm: CDM | undefined, nodes: readonly (OtdrNode | undefined)[] = anyTestsOf(cdm)) {
    this.raw = cdm;
    this.nodes = nodes;
  }

  /**
   * Returns a view that reads the measurements of one OTDR test. Its other members, such as `isValid` and `testTime`,
   * still read the first test of the document, whatever its type.
   */
  static fromOtdrNode(cdm: CDM | undefined, node: OtdrNode | undefined): OtdrCdm {
    return new OtdrCdm(cdm, node ? [node] : []);
  }

  static getCommonWavelengths(cdm1: CDM | undefined, cdm2: CDM | undefined): number[] {
    const others = new Set(firstWavelengths(cdm2));
    return firstWavelengths(cdm1).flatMap((wavelength) => (others.has(wavelength) ? (wavelength ?? []) : []));
  }

  isValid(): boolean {
    return this.raw?.tests?.[0]?.type === 'OTDR';
  }
  get description() {
    return this.raw?.tests?.[0]?.description;
  }
  get testTime() {
    return this.raw?.tests?.[0]?.results?.testTime;
  }
  get assetModel() {
    return this.raw?.tests?.[0]?.assetInfo?.model ?? this.raw?.assetInfo?.model;
  }
  get assetUniqueId() {
    return this.raw?.tests?.[0]?.assetInfo?.uniqueId ?? this.raw?.assetInfo?.uniqueId;
  }
  get distanceUnits() {
    return anyTestsOf(this.raw)[0]?.results?.data?.otdrResults?.distanceUnits;
  }

  /** Returns all measurements, in the order of the document. */
  measurements(): OtdrMeasurement[] {
    return this.nodes.flatMap((node) =>
      measuredResults(node).map((result) => new OtdrMeasurement(node?.configuration?.otdrSettings, result)),
    );
  }

  wavelengths(): number[] {
    return this.measurements().flatMap(({ wavelengthNm }) => wavelengthNm ?? []);
  }

  /** Returns the first measurement of a wavelength, or the first of all if none has this wavelength. */
  measurement(wavelengthNm: Wavelength = 1550): OtdrMeasurement | undefined {
    const all = this.measurements();
    return all.find((measurement) => sameWavelength(measurement.wavelengthNm, wavelengthNm)) ?? all[0];
  }

  /** Returns the index of the last test whose first measured result has this wavelength; 0 when there is none. */
  lookupWavelengthTestIndex(wavelength: Wavelength): number {
    return Math.max(
      0,
      firstWavelengths(this.raw).findLastIndex((measured) => sameWavelength(measured, wavelength)),
    );
  }
}
