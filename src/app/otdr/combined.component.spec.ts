import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import type { CDM, CombinedTest } from '#cdm';
import { combinedDocument } from '#test/builders/combined-document';
import { ProjectsService } from '../state/projects.service.ts';
import { TestDetailMeasRvlnComponent } from './combined.component.ts';

it('has a tab for each part that is there, and keeps the one that the user has chosen', async () => {
  const projects = { getDistanceUnits: signal('km'), getActiveProject: () => undefined };
  TestBed.configureTestingModule({ providers: [{ provide: ProjectsService, useValue: projects }] });
  const view = TestBed.createComponent(TestDetailMeasRvlnComponent);
  const select = (change: (parts: object) => void) => {
    const document: CDM<CombinedTest> = { ...combinedDocument(), _docId: String(Math.random()) };
    change(document.tests[0].results.data!.ravlSeqTests!);
    view.componentRef.setInput('detailData', document);
    view.autoDetectChanges();
  };
  const tabs = async (shown: string) => {
    await screen.findByRole('tab', { name: shown, selected: true });
    return screen.getAllByRole('tab').map(({ textContent }) => textContent);
  };

  select(() => {});
  expect(await tabs('Trace')).toEqual(['IL/ORL', 'Trace', 'Events', 'Loomap']);
  fireEvent.click(screen.getByRole('tab', { name: 'Events' }));
  select((parts) => Reflect.deleteProperty(parts, 'OTDR'));
  expect(await tabs('IL/ORL')).toEqual(['IL/ORL']);
  await screen.findByText('3.410');
  select((parts) => Reflect.deleteProperty(parts, 'bidirIlOrl'));
  expect(await tabs('Events')).toEqual(['Trace', 'Events', 'Loomap']);
});
