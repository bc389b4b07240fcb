import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { isRefused } from '#bridge/replies';
import { DialogService } from '#kit/dialog/dialog.service';
import { chooseFiles } from '#kit/files/choose-files';
import { AppWaitService } from '#kit/frame/app-wait.service';
import { DialogsBridgeService } from '../../state/bridge.ts';
import { failed, type Notice, SnackbarService, success } from '../../state/snackbar.service.ts';
import { CreateJobComponent, type NameRequest } from '../dialogs/create-job.component.ts';
import { exportWorkOrders } from '../files/export-work-orders.ts';
import { importWorkOrders } from '../files/import-work-orders.ts';
import type { WorkOrders } from '../work-orders.ts';
import type { PageCommand } from './common-menu-bar.component.ts';
import { listWords } from './list-words.ts';

/** The commands that the pages of jobs and of templates have in common. */
export function listCommands(orders: WorkOrders) {
  const host = inject(DialogsBridgeService);
  const dialogs = inject(MatDialog);
  const questions = inject(DialogService);
  const notices = inject(SnackbarService);
  const waits = inject(AppWaitService);
  const words = listWords[orders.type];
  const { selectedRows } = orders;

  function tell(notice: Notice | undefined) {
    if (notice) notices.openSnackBar(...notice);
  }

  /** Returns why a command that needs a single selected row can't run, or undefined. */
  function whyNotOneSelected(): string | undefined {
    const { length } = selectedRows();
    if (length === 0) return words.noneSelected;
    return length > 1 ? words.severalSelected : undefined;
  }

  async function remove(ids: readonly string[]) {
    const replies = await waits.during(orders.remove(ids));
    tell(replies.some(isRefused) ? [words.notRemoved, failed] : [words.remove(ids.length).done, success]);
  }

  return {
    whyNotOneSelected,
    import: {
      icon: 'folder-input',
      label: $localize`Import`,
      tooltip: words.tooltips.import,
      async run() {
        const [file] = await chooseFiles('.json', { multiple: false });
        if (!file) return;
        if (!/\.json$/i.test(file.name)) return tell([words.wrongFile, failed]);
        tell(await waits.during(importWorkOrders(orders, file, notices.openSnackBar.bind(notices))));
      },
    },
    export: {
      icon: 'folder-output',
      label: $localize`Export`,
      tooltip: words.tooltips.export,
      whyDisabled: () => (selectedRows().length ? undefined : words.nothingToExport),
      run: async () => tell(await waits.during(exportWorkOrders(orders, selectedRows(), host.saveFile))),
    },
    rename: {
      icon: 'pencil',
      key: 'F2',
      label: $localize`Rename`,
      tooltip: words.tooltips.rename,
      whyDisabled: whyNotOneSelected,
      run: () => {
        const data: NameRequest = { type: orders.type, row: orders.selectedRow() };
        dialogs.open(CreateJobComponent, { data });
      },
    },
    remove: {
      icon: 'trash-2',
      key: 'Delete',
      label: $localize`Delete`,
      tooltip: words.tooltips.remove,
      whyDisabled: () => (selectedRows().length ? undefined : words.nothingToRemove),
      run: () => {
        const ids = selectedRows().map(({ id }) => id);
        const { title, question: content } = words.remove(ids.length);
        questions.confirm({ title, content, confirmAction: () => remove(ids) });
      },
    },
  } satisfies Record<string, PageCommand | typeof whyNotOneSelected>;
}
