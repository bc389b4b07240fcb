import { inject } from '@angular/core';
import { storedForm, type CDM } from '#cdm';
import { DatabaseBridgeService } from '../bridge.ts';
import { SnackbarService } from '../snackbar.service.ts';
import type { ResultSelection } from './result-selection.ts';

/** For views that let the user change a result document, such as its events. */
export function documentSaves({ refreshSelectedResult }: Pick<ResultSelection, 'refreshSelectedResult'>) {
  const database = inject(DatabaseBridgeService);
  const notices = inject(SnackbarService);
  let lastSave: Promise<unknown> = Promise.resolve();

  async function store(id: string, document: CDM): Promise<boolean> {
    try {
      await database.updateCdmAttachment(id, document);
    } catch (error) {
      notices.showError(error);
      return false;
    }
    void refreshSelectedResult();
    return true;
  }

  return {
    /** One save after the other; details and row follow. Answers false when the user was told that it failed. */
    saveResultDocument(cdm: CDM): Promise<boolean> {
      const { _docId: id } = cdm;
      if (!id) return Promise.resolve(false);
      const document = storedForm(cdm);
      const saved = lastSave.then(() => store(id, document));
      lastSave = saved;
      return saved;
    },
  };
}
