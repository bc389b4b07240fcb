import type { JobType } from '#bridge/jobs';

interface ListWords {
  /** The heading of the column of names. */
  name: string;
  empty: string;
  emptyHint: string;
  tooltips: Readonly<Partial<Record<'import' | 'export' | 'rename' | 'remove', string>>>;
  wrongFile: string;
  nothingToExport: string;
  nothingToRemove: string;
  noneSelected: string;
  severalSelected: string;
  /** The question before `count` rows are deleted, and the notice afterwards. */
  remove(count: number): { title: string; question: string; done: string };
  notRemoved: string;
}

/** The texts in which the pages of jobs and of templates differ. */
export const listWords: Readonly<Record<JobType, ListWords>> = {
  JOB: {
    name: $localize`Work Order ID`,
    empty: $localize`No jobs yet`,
    emptyHint: $localize`A job says what to test, where, and with which settings. Make one from a template, or import one.`,
    tooltips: {
      import: $localize`Import job from file`,
      export: $localize`Export job to a file`,
      rename: $localize`Rename selected job`,
      remove: $localize`Delete selected job`,
    },
    wrongFile: $localize`Invalid file format. Please choose a .job.json file.`,
    nothingToExport: $localize`No jobs selected for export`,
    nothingToRemove: $localize`No jobs selected`,
    noneSelected: $localize`Please select a job to rename`,
    severalSelected: $localize`Please select only one job to rename`,
    remove: (count) =>
      count > 1
        ? {
            title: $localize`Delete Jobs`,
            question: $localize`Are you sure you want to delete the ${count}:count: selected jobs?`,
            done: $localize`${count}:count: jobs deleted successfully`,
          }
        : {
            title: $localize`Delete Job`,
            question: $localize`Are you sure you want to delete the selected job?`,
            done: $localize`Job deleted successfully`,
          },
    notRemoved: $localize`Failed to delete some jobs`,
  },
  TEMPLATE: {
    name: $localize`Template Name`,
    empty: $localize`No job templates yet`,
    emptyHint: $localize`Jobs are made from templates. Import a template file: the folder "examples" of Lumatrace has two.`,
    tooltips: {},
    wrongFile: $localize`Invalid file format. Please choose a .tpl.json file.`,
    nothingToExport: $localize`No templates selected for export`,
    nothingToRemove: $localize`No templates selected`,
    noneSelected: $localize`Please select a template`,
    severalSelected: $localize`Please select only one template`,
    remove: (count) =>
      count > 1
        ? {
            title: $localize`Delete Templates`,
            question: $localize`Are you sure you want to delete the ${count}:count: selected templates?`,
            done: $localize`${count}:count: templates deleted successfully`,
          }
        : {
            title: $localize`Delete Template`,
            question: $localize`Are you sure you want to delete the selected template?`,
            done: $localize`Template deleted successfully`,
          },
    notRemoved: $localize`Failed to delete some templates`,
  },
};
