import type { CDM } from '../document.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import type { CombinedSequence, IlOrlResult } from '../results/combined.ts';
import { OtdrCdm } from './otdr-cdm.ts';

/** Insertion loss and return loss of one wavelength, measured from both ends. */
export interface IlOrlRow {
  wavelengthNm?: number;
  status?: string;
  linkLossAtoBDb?: number;
  linkLossBtoADb?: number;
  averageLossDb?: number;
  linkOrlADb?: number;
  linkOrlBDb?: number;
  worstOrl?: number;
  raw: IlOrlResult;
}

export function ilOrlRow(raw: IlOrlResult): IlOrlRow {
  const worst = Math.min(raw.linkOrlAdB ?? Infinity, raw.linkOrlBdB ?? Infinity);
  return {
    wavelengthNm: raw.wavelengthNm ?? raw.wavelength,
    status: raw.wavelengthTestStatus,
    linkLossAtoBDb: raw.linkLossAtoBdB,
    linkLossBtoADb: raw.linkLossBtoAdB,
    averageLossDb: raw.averageLossdB,
    linkOrlADb: raw.linkOrlAdB,
    linkOrlBDb: raw.linkOrlBdB,
    worstOrl: raw.worstOrl ?? (Number.isFinite(worst) ? worst : undefined),
    raw,
  };
}

/** Reads a combined document (an OTDR test and an IL/ORL test of the same fibre) without copying anything. */
export class RvlnCdm {
  readonly raw: CDM | undefined;

  constructor(cdm: CDM | undefined) {
    this.raw = cdm;
  }

  isValid(): boolean {
    return this.raw?.tests?.[0]?.type === 'ravlin';
  }
  get description() {
    return this.raw?.tests?.[0]?.description;
  }
  get seqTests(): CombinedSequence | undefined {
    return anyTestsOf(this.raw)[0]?.results?.data?.ravlSeqTests;
  }
  hasOtdr(): boolean {
    return this.seqTests?.OTDR != null;
  }
  hasIlOrl(): boolean {
    return this.seqTests?.bidirIlOrl != null;
  }

  otdr(): OtdrCdm | undefined {
    const node = this.seqTests?.OTDR;
    return node ? OtdrCdm.fromOtdrNode(this.raw, node) : undefined;
  }

  /** The length that the IL/ORL test stored, even if it is 0. Without one, the length that the OTDR test measured. */
  get ilOrlFiberLengthM(): number | undefined {
    return this.seqTests?.bidirIlOrl?.results?.data?.fiberLengthM ?? this.otdr()?.measurements()[0]?.fiberLengthM;
  }

  ilOrl(): IlOrlRow[] {
    return (this.seqTests?.bidirIlOrl?.results?.data?.measuredResults ?? []).filter(Boolean).map(ilOrlRow);
  }

  private get ilOrlFiber() {
    return this.seqTests?.bidirIlOrl?.configuration?.fiber;
  }
  get ilOrlLocationA() {
    return this.ilOrlFiber?.locationA;
  }
  get ilOrlLocationB() {
    return this.ilOrlFiber?.locationB;
  }
  get ilOrlCableId() {
    return this.ilOrlFiber?.cableId;
  }
}
