import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { ProjectsService } from '../../state/projects.service.ts';
import { EventsTableComponent } from './flat-events-table.component.ts';

it('counts each length from the event before, in the unit of the project, and follows its input', async () => {
  const getDistanceUnits = signal('km');
  TestBed.configureTestingModule({ providers: [{ provide: ProjectsService, useValue: { getDistanceUnits } }] });
  const view = TestBed.createComponent(EventsTableComponent);
  view.componentRef.setInput('detailData', [{ distance: 0.5 }, { distance: 1.2, eventTestStatus: 'fail' }]);
  view.autoDetectChanges();
  await screen.findByText('0.700');
  screen.getByText('FAIL');
  getDistanceUnits.set('m');
  await screen.findByText('700.00');
  view.componentRef.setInput('detailData', [{ distance: 3 }]);
  expect(await screen.findAllByText('3,000.00')).toHaveLength(2);
});
