import { TestBed } from '@angular/core/testing';
import { getByRole, getByText, waitFor } from '@testing-library/dom';
import { RECEIVE } from '#bridge/messages';
import { pack } from '#bridge/values';
import { ApiBridgeService } from '../../state/bridge.ts';
import { UpdateNoticeComponent } from './update-notice.component.ts';

it('offers an update again whose download has failed', async () => {
  const triggerUpdate = vi.fn().mockRejectedValue(new Error('The feed is gone'));
  TestBed.configureTestingModule({ providers: [{ provide: ApiBridgeService, useValue: { triggerUpdate } }] });
  const fixture = TestBed.createComponent(UpdateNoticeComponent);
  const page = globalThis as unknown as Record<string, (line: string) => void>;
  page[RECEIVE]!(pack({ event: 'updateEvent', payload: { kind: 'available-silent', version: '2.0.0' } }).line);
  for (const message of [/2.0.0 is available/, /could not be downloaded/]) {
    await waitFor(() => getByText(fixture.nativeElement, message));
    getByRole(fixture.nativeElement, 'button', { name: 'Yes, Install' }).click();
  }
  expect(triggerUpdate).toHaveBeenCalledTimes(2);
});
