import type { CDM, OtdrMeasurement, OtdrTest } from '#cdm';
import { measurementsOf } from '#readings/measurements';
import { eventLines } from './event-lines.ts';
import { fixed, line, lines, section, type CsvUnits } from './lines.ts';

const receiveCable = /receive[_ ]?cable|hcf_adaptor_h2s/i;
const receiveCableOf = (source: OtdrMeasurement | undefined) =>
  source?.normalizedEvents().some(({ type }) => receiveCable.test(type)) ? source.launchCableEnd : undefined;

/** Lists the settings of the first measurement, then a line for each measurement, then the events of each. */
export function otdrBlock(document: CDM<OtdrTest>, units: CsvUnits): string {
  const measurements = measurementsOf(document);
  const fileNames = document.tests.flatMap(({ description, results }) =>
    (results.data.otdrResults?.measuredResults ?? []).map(() => description),
  );
  return (
    section('CONFIGURATION', configurationLines(measurements[0]?.source)) +
    section(
      'TESTS',
      'Wavelength, Direction, Filename, Cable ID, Fiber No, Launch Cable, Receive Cable, Length, Acquisition Time, Pulse (ns), Range (km), Total loss (OTDR) (dB), Avg Loss (dB/km), Link ORL (dB), Connector Max Loss (dB), Reflectance Max Refl. (dB), Number of Events\n',
      lines(measurements, ({ direction, source }, index) => {
        const fiber = [source.wavelengthNm, direction, fileNames[index], source.cableId, source.fiberNumber];
        const lengths = [source.launchCableStart, receiveCableOf(source), source.fiberLengthM];
        const settings = [source.averagingTimeSec, source.pulseWidth, fixed(source.range, 3)];
        const losses = [fixed(source.linkLossDb, 3), fixed(source.avgLossPerKm, 3), source.linkOrlDb];
        const worst = [fixed(source.maxConnectorLossDb, 3), source.maxReflectanceDb];
        return line(...fiber, ...lengths, ...settings, ...losses, ...worst, source.events().length);
      }),
    ) +
    section(
      'EVENTS',
      lines(measurements, (measurement) => eventLines(measurement, units)),
    )
  );
}

function configurationLines(source: OtdrMeasurement | undefined): string {
  const settings = source?.settings;
  return [
    fiberLines(source),
    line('Config File', settings?.configFile),
    line('OTDR Topology', settings?.otdrTopology),
    line('Fiber Type', settings?.fiberType),
    line('Acquisition Mode', settings?.acquisitionMode),
    line('Thresholds Type', settings?.thresholdsType),
    line('Link Loss Threshold', settings?.linkLossThreshold),
    line('Fiber Length Threshold', source?.endOfFiberThreshold),
    line('ORL Threshold', settings?.opticalReturnLossThreshold),
    line('Splice Loss Threshold', source?.spliceLossThreshold),
    line('Connector Loss Threshold', source?.connectorLossThreshold),
    line('Reflectance Loss Threshold', source?.reflectanceThreshold),
    line('Mux/Demux Loss Threshold', settings?.muxDemuxLossThreshold),
    line('Index of Refraction', fixed(source?.indexOfRefraction, 5)),
    line('Backscatter Coefficient', source?.backscatterCoef),
    line('Launch Cable Length', source?.launchCableStart),
    line('Receive Cable Length', receiveCableOf(source)),
    line('Pulse Width', source?.pulseWidth),
    line('Range', source?.range),
    line('Average Time', source?.averagingTimeSec),
  ].join('');
}

export const fiberLines = (source: OtdrMeasurement | undefined) =>
  line('Location A', source?.locationA) +
  line('Location B', source?.locationB) +
  line('Cable ID', source?.cableId) +
  line('Fiber ID', source?.fiberId) +
  line('Fiber No', source?.fiberNumber);
