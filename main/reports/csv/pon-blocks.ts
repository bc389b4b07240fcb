import type { CDM, ClarponTest, OntDetectionTest } from '#cdm';
import { formatOltId, hexText } from '#readings/olt-id';
import { line, lines, section } from './lines.ts';

const kinds = [
  { key: 'gpon', name: 'GPON' },
  { key: 'xgspon', name: 'XGS-PON' },
] as const;

export const ontDetectionBlock = ({ tests: [{ configuration, results }] }: CDM<OntDetectionTest>) =>
  section(
    'CONFIGURATION',
    configuration?.signalSetup ? line('Signal Setup', configuration.signalSetup) : '',
    lines(kinds, ({ key, name }) => {
      const setup = configuration?.[key];
      if (!setup) return '';
      return (
        line(`${name} OLT-ID Format`, setup.oltIdFormat) + line(`${name} ONT-SN Format`, setup.ontSerialNumberFormat)
      );
    }),
  ) +
  section(
    'MEASURED RESULTS',
    lines(kinds, ({ key, name }) => {
      const ont = results.data[key];
      if (!ont) return '';
      return (
        line(`${name} OLT-ID`, formatOltId(ont.oltId, configuration?.[key]?.oltIdFormat)) +
        line(`${name} ONT-ID`, ont.ontId) +
        line(`${name} ONT Serial Number`, hexText(ont.ontSerialNumber ?? [])) +
        line(`${name} Status`, ont.ontStatus)
      );
    }),
  );

export const clarponBlock = ({ tests: [{ configuration, results }] }: CDM<ClarponTest>) =>
  section(
    'CONFIGURATION',
    line('PON Location Label', configuration?.ponLocationLabel),
    lines(kinds, ({ key, name }) => {
      const setup = configuration?.[key];
      if (!setup) return '';
      return line(`${name} ODN Class Setup`, setup.odnClassSetup) + line(`${name} OLT-ID Format`, setup.oltIdFormat);
    }),
  ) +
  section(
    'MEASURED RESULTS',
    lines(kinds, ({ key, name }) => {
      const pon = results.data[key];
      if (!pon) return '';
      return (
        line(`${name} OLT-ID`, formatOltId(pon.oltId, configuration?.[key]?.oltIdFormat)) +
        line(`${name} ODN Class`, pon.odnClass) +
        line(`${name} ToL (dBm)`, pon.tol) +
        line(`${name} Power (dBm)`, pon.powerDownstream) +
        line(`${name} Loss (dB)`, pon.loss) +
        line(`${name} Test Status`, pon.lossTestStatus)
      );
    }),
  );
