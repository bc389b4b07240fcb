import type { NimbrelTestFile } from '#bridge/cloud';

/** Chooses among the files of a job. Extensions have no dot, and are case-sensitive. */
export interface TestFileFilters {
  includeFileExtensions?: readonly string[];
  excludeFileExtensions?: readonly string[];
  includeTestTypes?: readonly string[];
  excludeTestTypes?: readonly string[];
  custom?: (file: NimbrelTestFile) => boolean;
}

export function filterTestFiles(files: readonly NimbrelTestFile[], filters: TestFileFilters = {}) {
  const { includeFileExtensions, excludeFileExtensions, includeTestTypes, excludeTestTypes, custom } = filters;
  return files.filter((file) => {
    const endsWith = (ending: string) => file.name.endsWith(`.${ending}`);
    const isOfType = (type: string) => file.type === type;
    return (
      (!includeFileExtensions?.length || includeFileExtensions.some(endsWith)) &&
      !excludeFileExtensions?.some(endsWith) &&
      (!includeTestTypes?.length || includeTestTypes.some(isOfType)) &&
      !excludeTestTypes?.some(isOfType) &&
      (!custom || custom(file))
    );
  });
}
