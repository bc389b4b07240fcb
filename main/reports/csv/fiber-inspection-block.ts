import type { CDM, InspectionTest } from '#cdm';
import { verdictWord } from '#kit/status/status';
import { line, lines } from './lines.ts';

export const fiberInspectionBlock = ({ tests: [{ configuration, results }] }: CDM<InspectionTest>) =>
  line('Analysis Profile', configuration?.profileName) +
  line('Connector Type', configuration?.connectorDefinitionName) +
  line('Optical Setting', configuration?.opticalSettingName) +
  'End Face Id, Zone, Defects, Scratches, Inner Diameter, Outer Diameter\n' +
  lines(results.data.endfaces, (face, index) =>
    lines(face.overallEvaluationResult?.zones, (zone) => {
      const verdicts = [zone.passesDefects, zone.passesScratches].map(verdictWord);
      return line(`End face ${index + 1}`, zone.name, ...verdicts, zone.innerDiameterUM, zone.outerDiameterUM);
    }),
  ) +
  '\n';
