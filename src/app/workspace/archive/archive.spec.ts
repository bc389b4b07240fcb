import { TestBed } from '@angular/core/testing';
import type { ExportProgress, ExportReply, ImportProgress } from '#bridge/db';
import { DatabaseBridgeService } from '../../state/bridge.ts';
import { ProjectsService } from '../../state/projects.service.ts';
import { archiveName } from './export-project-progress.component.ts';
import { exportText, importText } from './progress-texts.ts';

it('names an archive by its project and the time in UTC, in any folder', () => {
  const time = new Date('2025-12-31T23:59:59.999Z');
  expect(archiveName('Site A', time)).toBe('Site A_251231235959.lzp');
  expect(archiveName('../A/B', time)).toBe('.._A_B_251231235959.lzp');
});

it('says what is being done, and counts where it can', () => {
  const exports: [ExportProgress, string][] = [
    [{ phase: 'querying', done: 0, total: 0 }, 'Querying document index...'],
    [{ phase: 'loading', done: 0, total: 0 }, 'Loading documents...'],
    [{ phase: 'loading', done: 100, total: 2500 }, 'Loading documents... 100 of 2500 documents'],
    [{ phase: 'compressing', done: 0, total: 3 }, 'Compressing... 0%'],
    [{ phase: 'deleting', done: 3, total: 3 }, 'Cleaning up...'],
  ];
  for (const [progress, text] of exports) expect(exportText(progress)).toBe(text);
  const imports: [ImportProgress, string][] = [
    [{ phase: 'decompressing', done: 2, total: 3 }, 'Decompressing archive... 67%'],
    [{ phase: 'counting', done: 3, total: 3 }, 'Scanning documents...'],
    [{ phase: 'importing', done: 1, total: 3 }, 'Importing documents... 1 of 3 records'],
  ];
  for (const [progress, text] of imports) expect(importText(progress)).toBe(text);
});

it('names the archive that was written before its project could not be removed', async () => {
  const reply: ExportReply = { error: 'The disk is full.', isWritten: true };
  const database = { getAllProjects: async () => [], exportProject: async () => reply };
  TestBed.configureTestingModule({ providers: [{ provide: DatabaseBridgeService, useValue: database }] });
  const order = { projectId: 'p', folder: '/stick', fileName: 'Ring.lzp', remove: true };
  expect(await TestBed.inject(ProjectsService).exportProject(order, () => {})).toBe(
    'Ring.lzp was written, but the project could not be removed: The disk is full.',
  );
});
