import { safeFileName } from '#kit/files/safe-file-name';

/** Returns date and time without characters that a file name can't have. */
export const timestamp = (now = new Date()) => now.toISOString().slice(0, 19).replace('T', '_').replaceAll(':', '-');

/** `A.b.sor` is printed as `A.b_rendered_<time>.pdf`. */
export const printName = (traceName: string, time = timestamp()) =>
  `${safeFileName(traceName.replace(/\.[^.]+$/, ''))}_rendered_${time}.pdf`;

/** For `trace.sor`, the save dialog proposes `trace_<time>.png`. A name without a dot isn't changed. */
export const pictureName = (fileName: string, time = timestamp()) => fileName.replace(/\.[^.]*$/, `_${time}.png`);
