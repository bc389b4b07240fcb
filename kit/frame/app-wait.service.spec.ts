import { TestBed } from '@angular/core/testing';
import { AppWaitService } from './app-wait.service.ts';

it('shows the first measured wait, and keeps its last value while the bar fades out', () => {
  const waits = TestBed.inject(AppWaitService);
  const plain = waits.startWait();
  expect([waits.isWaiting(), waits.progress()]).toEqual([true, undefined]);

  const first = waits.startWait(true);
  const second = waits.startWait(true);
  second.progress(70);
  expect(waits.progress()).toBe(0);
  first.progress(40);
  expect(waits.progress()).toBe(40);
  first.complete();
  first.complete();
  expect(waits.progress()).toBe(70);

  plain.complete();
  second.complete();
  expect([waits.isWaiting(), waits.progress()]).toEqual([false, 70]);
  waits.startWait();
  expect(waits.progress()).toBeUndefined();
});
