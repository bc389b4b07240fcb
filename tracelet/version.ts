/**
 * Version of the readers, kept with every result that was read anew. Raise it when a reader takes more or other values
 * from a file than before.
 */
export const parserVersion = '1.0.4';
