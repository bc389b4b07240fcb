import type { NimbrelTestFile } from '#bridge/cloud';

/** Which files of a job are wanted. Endings stand without their dot; letter case counts. */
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
