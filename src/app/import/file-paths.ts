import { InjectionToken } from '@angular/core';
import { getPathsForFiles } from '../state/bridge.ts';
import type { GivenFile } from './given-files.ts';

async function pathsOf(files: readonly GivenFile[]): Promise<readonly string[]> {
  const chosen = [...new Set(files.map((file) => ('folder' in file ? file.folder : file)))];
  const paths = await getPathsForFiles(chosen);
  const pathByFile = new Map(chosen.map((file, index) => [file, paths[index] ?? '']));
  return files.map((file) => ('folder' in file ? pathByFile.get(file.folder) + file.below : pathByFile.get(file)!));
}

/** Finds the paths of chosen and dropped files. Only the host knows them, so tests provide their own. */
export const FilePaths = new InjectionToken('file paths', { factory: () => pathsOf });
