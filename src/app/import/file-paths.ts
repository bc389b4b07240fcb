import { InjectionToken } from '@angular/core';
import { getPathsForFiles } from '../state/bridge.ts';

/** Where chosen and dropped files stand on the disk: only the host knows, so tests bring their own. */
export const FilePaths = new InjectionToken('file paths', { factory: () => getPathsForFiles });
