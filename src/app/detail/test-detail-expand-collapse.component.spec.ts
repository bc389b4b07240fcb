import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import type { ResultsGridRow } from '#cdm';
import { ProjectsService } from '../state/projects.service.ts';
import { SharedService } from '../state/view/shared.service.ts';
import { TestDetailExpandCollapseComponent } from './test-detail-expand-collapse.component.ts';

it('selects the previous and next row, and switches the size of the details', () => {
  const rows = ['first', 'second', 'last'].map((id) => ({ id }) as ResultsGridRow);
  const selectedRows = signal(rows.slice(0, 2));
  const selectRowById = (id: string) => selectedRows.set(rows.filter((row) => row.id === id));
  TestBed.configureTestingModule({
    providers: [{ provide: ProjectsService, useValue: { selectedRows, selectRowById } }],
  });
  const { shownRows, gridSize } = TestBed.inject(SharedService);
  shownRows.set(rows);
  const view = TestBed.createComponent(TestDetailExpandCollapseComponent);
  const press = (name: string) => {
    fireEvent.click(screen.getByRole('button', { name }));
    view.detectChanges();
  };
  const isDisabled = (name: string) => screen.getByRole('button', { name }).ariaDisabled === 'true';
  view.detectChanges();
  expect([isDisabled('Previous'), isDisabled('Next')]).toEqual([true, false]);
  press('Next');
  expect(selectedRows()).toEqual([{ id: 'last' }]);
  expect([isDisabled('Previous'), isDisabled('Next')]).toEqual([false, true]);

  const sizes = [1, 2, 3].map(() => {
    press('Size of the details');
    return [gridSize(), localStorage.getItem('expandIcon')];
  });
  expect(sizes).toEqual([
    [20, 'down'],
    [50, 'up'],
    [20, 'down'],
  ]);
});
