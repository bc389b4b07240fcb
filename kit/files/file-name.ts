/** The last part of a name; it may hold the folders of whichever system it came from. */
export const fileNameOf = (name: string): string => name.split(/[\\/]/).at(-1) ?? '';
