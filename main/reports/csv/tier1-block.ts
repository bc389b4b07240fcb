import type { CDM, Tier1Device, Tier1Test } from '#cdm';
import { line, lines, limitAt, rounded, section } from './lines.ts';
import { cableLines, channelsLine, limitLines, linkLines } from './tier1-lines.ts';

export const tier1Block = ({ tests: [{ configuration, results }] }: CDM<Tier1Test>) =>
  section(
    'CONFIGURATION',
    configuration?.deviceInfoRemote ? remoteLines(configuration.deviceInfoRemote) : '',
    cableLines(configuration),
    line('Bidirectional Test', configuration?.bidirectionalTest),
    channelsLine(configuration),
    line('Length Limit', configuration?.lengthLimit),
    line('Length Unit', configuration?.lengthUnit),
    limitLines('Loss Limit', configuration),
    linkLines(configuration?.linkCharacteristics),
  ) +
  section(
    'MEASURED RESULTS',
    'Fiber, Wavelength, Direction, Loss (dB), Limit (dB), Margin (dB), Status, Reference Power (dBm)\n',
    lines(
      results.data.optical,
      ({ fiber, wavelength, direction, loss, lossMarginUpper, lossTestStatus, powerReference }) => {
        const limit = limitAt(configuration?.lossLimits, wavelength, (entry) => entry.wavelength)?.upperLimit;
        const margin = rounded(lossMarginUpper);
        return line(
          fiber,
          wavelength,
          direction,
          rounded(loss),
          limit,
          margin,
          lossTestStatus,
          rounded(powerReference),
        );
      },
    ),
  );

const remoteLines = ({ model, serialNumber, softwareVersion, calibrationDate }: Tier1Device) =>
  line('Remote Device Model', model) +
  line('Remote Device Serial Number', serialNumber) +
  line('Remote Device SW Version', softwareVersion) +
  line('Remote Device Calibration Date', calibrationDate);
