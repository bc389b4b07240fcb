/** In bytes, of whatever comes from outside and is read whole: a document of 300 MB takes 4.5 GB. */
export const LARGEST_FILE = 200 * 2 ** 20;
