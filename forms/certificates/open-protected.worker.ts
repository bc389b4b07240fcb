import { openProtected, type ProtectedFile } from './open-protected.ts';

addEventListener('message', ({ data }: MessageEvent<[file: ProtectedFile, password: string]>) =>
  postMessage(openProtected(...data)),
);
