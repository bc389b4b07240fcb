import { bytes, capitals, measurementGroup, number, status, text } from './build-columns.ts';

const kinds = [
  { kind: 'gpon', title: 'GPON' },
  { kind: 'xgspon', title: 'XGS-PON' },
] as const;
const data = (kind: string) => `tests[0].results.data.${kind}`;

export const ontDetectionColumns = measurementGroup(
  'ontdetection',
  kinds.flatMap(({ kind, title }) => [
    text(`${kind}OntStatus`, `${title} ONT Status`, `${data(kind)}.ontStatus`),
    text(`${kind}OntId`, `${title} ONT ID`, `${data(kind)}.ontId`),
    bytes(`${kind}OntSerialNumber`, `${title} ONT Serial Number`, `${data(kind)}.ontSerialNumber`),
  ]),
  kinds.map(({ kind, title }) => bytes(`${kind}OltId`, `${title} OLT ID`, `${data(kind)}.oltId`)),
);

export const clarponColumns = measurementGroup(
  'clarpon',
  kinds.flatMap(({ kind, title }) => [
    number(`${kind}PowerDownstream`, `${title} Power (dBm)`, `${data(kind)}.powerDownstream`),
    status(`${kind}PowerStatus`, `${title} Power Status`, `${data(kind)}.powerDownstreamSignalStatus`),
    number(`${kind}Loss`, `${title} Loss (dB)`, `${data(kind)}.loss`),
    status(`${kind}LossStatus`, `${title} Loss Status`, `${data(kind)}.lossTestStatus`),
  ]),
  [
    ...kinds.flatMap(({ kind, title }) => [
      number(`${kind}Tol`, `${title} Transmitted Level (dBm)`, `${data(kind)}.tol`),
      capitals(`${kind}OdnClass`, `${title} ODN Class`, `${data(kind)}.odnClass`),
      bytes(`${kind}OltId`, `${title} OLT ID`, `${data(kind)}.oltId`),
    ]),
    text('ponLocation', 'PON Location', 'tests[0].configuration.ponLocationLabel'),
  ],
);
