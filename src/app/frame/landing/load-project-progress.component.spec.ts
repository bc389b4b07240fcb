import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { ProjectsService } from '../../state/projects.service.ts';
import { showLoadProgress } from './load-project-progress.component.ts';

it('leaves the focus in a field until the user has finished typing', async () => {
  vi.useFakeTimers();
  const projects = { areRowsLoading: signal(true), rowsProgress: signal(undefined) };
  TestBed.configureTestingModule({ providers: [{ provide: ProjectsService, useValue: projects }] });
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  TestBed.runInInjectionContext(showLoadProgress);
  TestBed.tick();
  await vi.advanceTimersByTimeAsync(2000);
  expect(document.activeElement).toBe(field);

  field.remove();
  await vi.advanceTimersByTimeAsync(1000);
  screen.getByText('Loading Project');
  projects.areRowsLoading.set(false);
  TestBed.tick();
  vi.useRealTimers();
});
