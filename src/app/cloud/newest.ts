import { signal } from '@angular/core';
import type { CloudFailure, CloudReply } from '#bridge/cloud';

/** What the newest question has brought. A slow earlier one changes nothing, and a failure leaves what was there. */
export function newest<Found>() {
  const found = signal<Found | undefined>(undefined);
  const failure = signal<CloudFailure | undefined>(undefined);
  const isLoading = signal(false);
  let latest = 0;
  return {
    found: found.asReadonly(),
    failure: failure.asReadonly(),
    isLoading: isLoading.asReadonly(),
    /** Answers whether a later question has not overtaken this one. */
    async load(question: Promise<CloudReply<Found>>): Promise<boolean> {
      const mine = ++latest;
      isLoading.set(true);
      const reply = await question;
      if (mine !== latest) return false;
      isLoading.set(false);
      failure.set('failure' in reply ? reply.failure : undefined);
      if ('value' in reply) found.set(reply.value);
      return true;
    },
    clear() {
      latest++;
      isLoading.set(false);
      failure.set(undefined);
      found.set(undefined);
    },
  };
}
