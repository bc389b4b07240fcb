import type { ClarponTest, OntDetectionTest } from '#cdm';
import { randomNumbers } from './fiber-link.ts';
import { oneTestDocument, type ResultOptions } from './one-test-document.ts';

const characters = (text: string) => Array.from(text, (letter) => letter.charCodeAt(0));

export function ontDetectionDocument(options: Partial<ResultOptions> = {}) {
  const random = randomNumbers(options.seed ?? 1);
  const serialNumber = () => [...characters('DMOT'), ...Array.from({ length: 4 }, () => Math.floor(random() * 256))];
  const data = {
    gpon: { oltId: [0, 10, 255, 7], ontId: 14, ontSerialNumber: serialNumber(), ontStatus: 'activated' },
    xgspon: { oltId: [0, 0, 12, 3], ontId: 3, ontSerialNumber: serialNumber(), ontStatus: 'ranging' },
  };
  const configuration = {
    signalSetup: 'GPON + XGS-PON',
    gpon: { oltIdFormat: 'DEC', ontSerialNumberFormat: 'HEX' },
    xgspon: { oltIdFormat: 'HEX', ontSerialNumberFormat: 'HEX' },
  };
  return oneTestDocument<OntDetectionTest>({ type: 'ontdetection', label: 'ONT', configuration, data }, options);
}

export function clarponDocument(options: Partial<ResultOptions> = {}) {
  const random = randomNumbers(options.seed ?? 1);
  const measured = (odnClass: string) => {
    const loss = Number((18 + random() * 6).toFixed(2));
    return {
      oltId: [0, 10, 255, 7],
      odnClass,
      tol: 3.5,
      loss,
      powerDownstream: Number((3.5 - loss).toFixed(2)),
      powerDownstreamSignalStatus: 'ok',
      lossTestStatus: 'pass',
    };
  };
  const configuration = {
    ponLocationLabel: 'Splitter 14 port 3',
    gpon: { oltIdFormat: 'DEC', odnClassSetup: 'b+' },
    xgspon: { oltIdFormat: 'HEX', odnClassSetup: 'n1' },
  };
  const data = { gpon: measured('b+'), xgspon: measured('n1') };
  return oneTestDocument<ClarponTest>({ type: 'clarpon', label: 'PON', configuration, data }, options);
}
