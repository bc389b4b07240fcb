import { inject, InjectionToken, signal } from '@angular/core';
import type { WorkOrderDocument } from '#bridge/jobs';
import { AppWaitService } from '#kit/frame/app-wait.service';
import { errorText } from '#kit/text/error-text';
import { InstrumentBridgeService } from '../../state/bridge.ts';
import { SnackbarService, success } from '../../state/snackbar.service.ts';

/** Sends a job to the attached instrument. A meter takes 20 minutes for 10,000 places; meanwhile the user may go on. */
function jobSending() {
  const instrument = inject(InstrumentBridgeService);
  const waits = inject(AppWaitService);
  const notices = inject(SnackbarService);
  const isSending = signal(false);

  return {
    isSending: isSending.asReadonly(),
    async send(job: WorkOrderDocument) {
      isSending.set(true);
      try {
        await waits.during(instrument.sendJobFile(job));
        notices.openSnackBar($localize`Job sent to instrument.`, success);
      } catch (error) {
        const text = $localize`There was an error sending the job to the instrument.`;
        notices.showError(`${text} ${errorText(error)}`);
      } finally {
        isSending.set(false);
      }
    },
  };
}
export const JobSending = new InjectionToken('JobSending', { factory: jobSending });
