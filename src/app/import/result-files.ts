/** The endings of files that can be imported. */
export const resultFileEndings = ['.json', '.sor', '.msor', '.rvln', '.ocd', '.ats', '.pmd'] as const;

/** The endings of files that can come from any maker. With the others, only Lumatrace's own format can be read. */
export const instrumentFileEndings = ['.sor', '.msor', '.json'] as const;

/** Files of jobs and templates end in .json too, but have no results. */
export const isJobFile = (name: string) => /\.(tpl|job)\./i.test(name);

export function isResultFile(path: string): boolean {
  const name = path.toLowerCase().replace(/^.*[/\\]/, '');
  return resultFileEndings.some((ending) => name.endsWith(ending)) && !isJobFile(name);
}
