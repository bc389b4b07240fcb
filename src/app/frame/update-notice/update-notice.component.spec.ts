import { TestBed } from '@angular/core/testing';
import { fireEvent, screen, waitFor } from '@testing-library/dom';
import type { Api, UpdateEventType } from '#bridge/api';
import { RECEIVE } from '#bridge/messages';
import { pack } from '#bridge/values';
import { AppWaitService } from '#kit/frame/app-wait.service';
import { ApiBridgeService } from '../../state/bridge.ts';
import { UpdateNoticeComponent } from './update-notice.component.ts';

function open(api: Partial<Api>, kind: UpdateEventType) {
  TestBed.configureTestingModule({ providers: [{ provide: ApiBridgeService, useValue: api }] });
  TestBed.createComponent(UpdateNoticeComponent);
  const page = globalThis as unknown as Record<string, (line: string) => void>;
  page[RECEIVE]!(pack({ event: 'updateEvent', payload: { kind, version: '2.0.0' } }).line);
}
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }));

it('offers an update again when its download has failed', async () => {
  const triggerUpdate = vi.fn().mockRejectedValue(new Error('The feed is gone'));
  open({ triggerUpdate }, 'available-silent');
  for (const message of [/2.0.0 is available/, /could not be downloaded/]) {
    await screen.findByText(message);
    await press('Yes, Install');
  }
  expect(triggerUpdate).toHaveBeenCalledTimes(2);
});

it('asks before a restart ends running work', async () => {
  const restartApp = vi.fn(async () => {});
  open({ restartApp }, 'downloaded');
  TestBed.inject(AppWaitService).startWait();
  await press('Restart');
  await screen.findByText(/Files are being transferred/);
  await press('Cancel');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(restartApp).not.toHaveBeenCalled();
  await press('Restart');
  await press('End anyway');
  await waitFor(() => expect(restartApp).toHaveBeenCalledTimes(1));
});
