import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { fireEvent, screen, waitFor } from '@testing-library/dom';
import type { ProjectDatabase, ProjectTreeNode } from '#bridge/db';
import { DatabaseBridgeService } from '../state/bridge.ts';
import { DeleteProjectComponent } from './delete-project.component.ts';

it('deletes a folder only when its name is typed, and says when that failed', async () => {
  const folder = { id: 'f', projectId: 'p', name: 'Day\u00a01', ancestors: ['p'], children: [], numResults: 1200 };
  const project = { id: 'p', projectId: 'p', name: 'Ring', ancestors: [], children: [folder], settings: {} };
  const answers = [
    { success: false, message: 'The disk is full.' },
    { success: true, message: '' },
  ];
  const deleteProject = vi.fn(async () => answers.shift()!);
  const database: Partial<ProjectDatabase> = {
    getAllProjects: async () => [project as unknown as ProjectTreeNode],
    getResultsGrid: async () => [],
    deleteProject,
  };
  TestBed.configureTestingModule({ providers: [{ provide: DatabaseBridgeService, useValue: database }] });
  TestBed.inject(MatDialog).open(DeleteProjectComponent, { data: folder });

  const field = await screen.findByRole('textbox', { name: 'Folder Name' });
  const button = screen.getByRole('button', { name: 'Delete folder' });
  const type = (value: string) => fireEvent.input(field, { target: { value } });
  screen.getByText('1,200');
  const typed = [
    ['day 1', 'true'],
    ['Day 1 ', 'true'],
    ['Day 1', null],
    ['Day', null],
  ] as const;
  for (const [name, isDisabled] of typed) {
    type(name);
    await waitFor(() => expect(button.ariaDisabled).toBe(isDisabled));
  }
  fireEvent.click(button);
  await waitFor(() => expect(screen.getAllByText(/^Enter folder name/).length).toBe(2));
  expect(deleteProject).not.toHaveBeenCalled();

  type('Day 1');
  fireEvent.click(button);
  await screen.findByText('The disk is full.');
  fireEvent.click(button);
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(deleteProject).toHaveBeenCalledWith('f');
});
