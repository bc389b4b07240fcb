import { inject, InjectionToken, signal } from '@angular/core';
import type { WorkOrderDocument } from '#bridge/jobs';
import { AppWaitService } from '#kit/frame/app-wait.service';
import { errorText } from '#kit/text/error-text';
import { InstrumentBridgeService } from '../../state/bridge.ts';
import { SnackbarService, success } from '../../state/snackbar.service.ts';

/**
 * Sends jobs and lists of labels to an instrument, one at a time. A meter takes 20 minutes for 10,000 labels, so the
 * user can go on working meanwhile.
 */
function jobSending() {
  const instrument = inject(InstrumentBridgeService);
  const waits = inject(AppWaitService);
  const notices = inject(SnackbarService);
  const isSending = signal(false);

  async function during(work: Promise<unknown>) {
    isSending.set(true);
    await waits.during(work).finally(() => isSending.set(false));
  }

  return {
    isSending: isSending.asReadonly(),
    async sendJob(job: WorkOrderDocument, uniqueId: string) {
      try {
        await during(instrument.sendJobFile(job, uniqueId));
        notices.openSnackBar($localize`Job sent to instrument.`, success);
      } catch (error) {
        const text = $localize`There was an error sending the job to the instrument.`;
        notices.showError(`${text} ${errorText(error)}`);
      }
    },
    /** Creates a project with the labels on the instrument. Returns false, and tells the user, when that fails. */
    async sendLabels(project: string, labels: readonly string[], uniqueId?: string): Promise<boolean> {
      try {
        await during(instrument.sendLabelList(project, labels, uniqueId));
        notices.openSnackBar($localize`Label list sent to instrument.`, '');
        return true;
      } catch (error) {
        notices.showError(error);
        return false;
      }
    },
  };
}
export const JobSending = new InjectionToken('JobSending', { factory: jobSending });
