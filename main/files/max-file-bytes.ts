/** Larger files and answers from outside are refused. The largest real results, with 24 end faces, are smaller. */
export const MAX_FILE_BYTES = 128 * 2 ** 20;
