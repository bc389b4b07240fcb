import type { CDM, InspectionTest } from '#cdm';
import { line, lines } from './lines.ts';

const verdict = (passes: boolean | undefined) => (passes ? 'PASS' : 'FAIL');

export const fiberInspectionBlock = ({ tests: [{ configuration, results }] }: CDM<InspectionTest>) =>
  line('Analysis Profile', configuration?.profileName) +
  line('Connector Type', configuration?.connectorDefinitionName) +
  line('Optical Setting', configuration?.opticalSettingName) +
  'End Face Id, Zone, Defects, Scratches, Inner Diameter, Outer Diameter\n' +
  lines(results.data.endfaces, (face, place) =>
    lines(face.overallEvaluationResult?.zones, (zone) => {
      const verdicts = [verdict(zone.passesDefects), verdict(zone.passesScratches)];
      return line(`End face ${place + 1}`, zone.name, ...verdicts, zone.innerDiameterUM, zone.outerDiameterUM);
    }),
  ) +
  '\n';
