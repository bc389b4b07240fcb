import { TestBed } from '@angular/core/testing';
import { screen, within } from '@testing-library/dom';
import type { AssetInfo } from '#cdm';
import { equippedInstrument } from '#test/builders/equipped-instrument';
import { tier1Document } from '#test/builders/tier1-documents';
import { instrumentBlocks } from './instrument-blocks.ts';
import { TestInstrumentComponent } from './test-instrument.component.ts';

const written = (assetInfo: unknown) =>
  instrumentBlocks({ assetInfo: assetInfo as AssetInfo }).map((unit) =>
    unit.map(({ heading, lines }) => [heading, ...lines.map(({ label, text }) => `${label}: ${text}`)]),
  );

it.each([
  [
    {
      assetType: 'OTDR',
      uniqueId: '7',
      model: 'DM-4',
      firmwareLevel: 0,
      isDemo: false,
      Zone: 'A',
      techId: ' ',
      swVersion: null,
    },
    [
      [
        [
          'Instrument',
          'Zone: A',
          'Asset Type: OTDR',
          'Firmware Level: 0',
          'Is Demo: false',
          'Model: DM-4',
          'Unique ID: 7',
        ],
      ],
    ],
  ],
  ['DM-4', [[['Instrument']]]],
  [{ modulesInfo: [null, { swOptions: [1] }], instrumentRemote: 'none' }, [[['Instrument'], ['Module']]]],
])('lists what instrument %# says of itself', (assetInfo, blocks) => expect(written(assetInfo)).toEqual(blocks));

it('shows both units with their modules, and the options of the one that was used', async () => {
  const { componentRef } = TestBed.createComponent(TestInstrumentComponent);
  componentRef.setInput('detailData', { ...tier1Document(), assetInfo: equippedInstrument });
  const local = within((await screen.findByText('Local Instrument')).parentElement!);
  local.getByText('4/5/2023'); // that day, whatever the time zone
  screen.getByText('Remote Instrument');
  expect(screen.getAllByText('Module')).toHaveLength(3);

  await screen.findByText('Measures from both ends');
  const names = [...document.querySelectorAll('.ag-row [col-id=name]')].map((cell) => cell.textContent);
  expect(names).toEqual(['Bidirectional', 'Inspection port', 'Second battery']);
  screen.getByText('1/31/2027');
});
