/** Returns the last part of a path, whichever system the path comes from. */
export const fileNameOf = (name: string): string => name.split(/[\\/]/).at(-1) ?? '';
