import type { AssetInfo } from './document.ts';
import type { DetailedEvent } from './events/event.ts';
import type { IlOrlResult } from './results/combined.ts';
import type { ApRow, CdRow, PmdSweep } from './results/dispersion.ts';
import type { InspectionZone } from './results/inspection.ts';
import type { MpoFiberPower, OpticalLossReading, PowerMeterReading } from './results/loss-and-power.ts';
import type { MeasuredResult } from './results/otdr.ts';
import type { Tier1Loss, Tier1MpoChannel } from './results/tier1.ts';

/** One column of a table in the detailed reports. Titles are English; the screens translate them. */
export interface GridColumnSpec {
  field: string;
  headerName: string;
  headerTooltip?: string;
  /** Pixels. */
  width?: number;
  flex?: 1;
  cellRenderer?: 'number' | 'status' | 'date' | 'distance';
  /** Distances are kilometres, shown in the project's unit. */
  type?: 'numericColumn' | 'distanceNumber';
  rptType?: 'status';
}
type Table = readonly GridColumnSpec[];
type Options = Pick<GridColumnSpec, 'headerTooltip' | 'width' | 'flex'>;

function columnsOf<Row>() {
  const column =
    (kind: Partial<GridColumnSpec>) =>
    (field: keyof Row & string, headerName: string, options: Options = {}): GridColumnSpec => ({
      field,
      headerName,
      headerTooltip: headerName,
      ...options,
      ...kind,
    });
  return {
    plain: column({}),
    number: column({ cellRenderer: 'number', type: 'numericColumn' }),
    distance: column({ cellRenderer: 'distance', type: 'distanceNumber' }),
    status: column({ cellRenderer: 'status', rptType: 'status' }),
    date: column({ cellRenderer: 'date' }),
  };
}

const tier1 = columnsOf<Tier1Loss>();
export const TIER_1: Table = [
  tier1.plain('fiber', 'Fiber', { width: 80 }),
  tier1.plain('direction', 'Direction', { width: 100 }),
  tier1.number('loss', 'Loss (dB)', { width: 100 }),
  tier1.number('lossMarginUpper', 'Loss Margin Upper (dB)', { headerTooltip: 'Upper Margin(dB)' }),
  tier1.status('lossTestStatus', 'Loss Test Status', { headerTooltip: 'Status' }),
  tier1.number('powerReference', 'Power Reference (dBm)', { width: 200, headerTooltip: 'Ref (dBm)' }),
];

const channel = columnsOf<Tier1MpoChannel>();
export const TIER_1_MPO: Table = [
  channel.plain('fiberNumberLocal', 'Local', { width: 100 }),
  channel.plain('fiberNumberRemote', 'Remote', { width: 100 }),
  channel.number('loss', 'Loss (dB)', { width: 100 }),
  channel.number('lossMarginUpper', 'Loss Margin Upper (dB)', { headerTooltip: 'Upper Margin (dB)' }),
  channel.status('lossTestStatus', 'Loss Test Status', { width: 150, headerTooltip: 'Status' }),
  channel.number('powerReference', 'Power Reference (dBm)', { width: 200 }),
];

const power = columnsOf<PowerMeterReading>();
export const OPTICAL_POWER_GRID_1: Table = [
  power.plain('wavelengthNm', 'Wavelength (nm)', { width: 150, headerTooltip: 'Wavelength(Nm)' }),
  power.status('absoluteTestStatus', 'Absolute Test Status', { width: 150, headerTooltip: 'status' }),
  power.number('absolutePowerdBm', 'Absolute Power (dBm)', { width: 150 }),
  power.number('absolutePowerpW', 'Absolute Power (pW)', { width: 150 }),
  power.plain('modulation', 'Modulation', { flex: 1 }),
];

const loss = columnsOf<OpticalLossReading>();
export const OPTICAL_LOSS_GRID_1: Table = [
  loss.plain('wavelength', 'Wavelength', { width: 130 }),
  loss.number('loss', 'Loss(dB)', { width: 100 }),
  loss.status('testStatus', 'Status', { width: 150 }),
  loss.number('referencePower', 'Reference Power (dBm)'),
  loss.date('referencePowerTime', 'Reference Timestamp'),
  loss.plain('modulation', 'Modulation', { flex: 1 }),
];

const mpoPower = columnsOf<MpoFiberPower>();
export const OPTICAL_POWER_MPO_GRID: Table = [
  mpoPower.plain('fiberNumber', 'Fiber', { width: 80 }),
  mpoPower.number('power', 'Power (dBm)', { width: 120 }),
  mpoPower.status('powerTestStatus', 'Status', { width: 150 }),
  mpoPower.plain('signalStatus', 'Signal', { flex: 1 }),
];

const trace = columnsOf<MeasuredResult & { fiberLength?: number }>();
export const OTDR_GRID: Table = [
  trace.plain('wavelengthNm', 'Wavelength(Nm)', { width: 130 }),
  trace.distance('fiberLength', 'Fiber Length', { flex: 1 }),
];
export const RAVL_OTDR_GRID: Table = [
  trace.plain('wavelengthNm', 'Wavelength(Nm)', { width: 130 }),
  trace.plain('direction', 'Direction', { width: 100 }),
  trace.distance('fiberLength', 'Fiber Length', { flex: 1 }),
];

const event = columnsOf<DetailedEvent>();
export const EVENT_GRID: Table = [
  event.plain('eventId', 'Event', { width: 70 }),
  event.plain('EventType', 'Type', { width: 150 }),
  event.distance('distance', 'Distance', { width: 110 }),
  event.distance('sectionLength', 'Section Length', { width: 120 }),
  event.number('Spliceloss', 'Loss (dB)', { width: 100 }),
  event.number('ReflectionLoss', 'Reflectance (dB)', { width: 130 }),
  event.number('Slope', 'Slope (dB/km)', { width: 120 }),
  event.number('Totalloss', 'Total Loss (dB)', { width: 120 }),
  event.plain('Comments', 'Comments', { flex: 1 }),
];

const ilOrl = columnsOf<IlOrlResult>();
export const RAVL_ILORL_GRID: Table = [
  ilOrl.plain('wavelengthNm', 'Wavelength (nm)', { width: 130 }),
  ilOrl.status('wavelengthTestStatus', 'Status', { width: 100 }),
  ilOrl.number('linkLossAtoBdB', 'Loss A->B (dB)', { width: 120 }),
  ilOrl.number('linkLossBtoAdB', 'Loss B->A (dB)', { width: 120 }),
  ilOrl.number('averageLossdB', 'Average Loss (dB)', { width: 130 }),
  ilOrl.number('linkOrlAdB', 'ORL A (dB)', { width: 110 }),
  ilOrl.number('linkOrlBdB', 'ORL B (dB)', { width: 110 }),
  ilOrl.number('worstOrl', 'Worst ORL (dB)', { flex: 1 }),
];

const zone = columnsOf<InspectionZone>();
export const INSPECTION_GRID: Table = [
  zone.plain('name', 'Zone', { width: 120 }),
  zone.status('passesAll', 'Status', { width: 100 }),
  zone.status('passesDefects', 'Defects', { width: 100 }),
  zone.status('passesScratches', 'Scratches', { width: 100 }),
];

const sweep = columnsOf<PmdSweep>();
export const PMD_GRID: Table = [
  sweep.date('sweepDateTime', 'Time', { width: 160 }),
  sweep.number('firstOrderDelayPs', 'PMD Delay (ps)', { width: 130 }),
  sweep.number('firstOrderCoeffPsPerSqrtKm', 'PMD Coefficient (ps/√km)', { width: 180 }),
  sweep.number('secondOrderDelayPsPerNm', 'Second Order Delay (ps/nm)', { width: 190 }),
  sweep.number('secondOrderCoeffPsPerNmKm', 'Second Order Coefficient (ps/(nm·km))', { flex: 1 }),
];

const dispersion = columnsOf<CdRow>();
export const CD_GRID: Table = [
  dispersion.plain('wavelengthNm', 'Wavelength (nm)', { width: 130 }),
  dispersion.number('dispersionPsPerNm', 'Dispersion (ps/nm)', { width: 150 }),
  dispersion.number('coeffDispersionPsPerNmkm', 'Coefficient (ps/(nm·km))', { width: 180 }),
  dispersion.number('slopePsPerNmNmKm', 'Slope (ps/(nm²·km))', { flex: 1 }),
];

const attenuation = columnsOf<ApRow>();
export const AP_GRID: Table = [
  attenuation.plain('wavelengthNm', 'Wavelength (nm)', { width: 130 }),
  attenuation.number('attenuationdBPerKm', 'Attenuation (dB/km)', { width: 160 }),
  attenuation.number('totalLossdB', 'Total Loss (dB)', { flex: 1 }),
];

const instrument = columnsOf<AssetInfo>();
export const INSTRUMENT_GRID: Table = [
  instrument.plain('model', 'Model', { width: 150 }),
  instrument.plain('uniqueId', 'Serial Number', { width: 150 }),
  instrument.plain('swVersion', 'Software Version', { width: 130 }),
  instrument.date('calibrationDate', 'Calibration Date', { flex: 1 }),
];
