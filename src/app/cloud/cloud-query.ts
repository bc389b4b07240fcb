import { signal } from '@angular/core';
import type { CloudFailure, CloudReply } from '#bridge/cloud';
import { onlyNewest } from '#kit/work/only-newest';

/**
 * Holds what the newest request to the cloud service has found. Late replies to earlier requests are ignored, and a
 * failure keeps what was found before.
 */
export function cloudQuery<Found>() {
  const found = signal<Found | undefined>(undefined);
  const failure = signal<CloudFailure | undefined>(undefined);
  const isLoading = signal(false);
  const begin = onlyNewest();
  return {
    found: found.asReadonly(),
    failure: failure.asReadonly(),
    isLoading: isLoading.asReadonly(),
    /** Returns false when a newer request has begun meanwhile. */
    async load(request: Promise<CloudReply<Found>>): Promise<boolean> {
      const attempt = begin();
      isLoading.set(true);
      const reply = await request;
      if (attempt.aborted) return false;
      isLoading.set(false);
      failure.set('failure' in reply ? reply.failure : undefined);
      if ('value' in reply) found.set(reply.value);
      return true;
    },
    clear() {
      begin();
      isLoading.set(false);
      failure.set(undefined);
      found.set(undefined);
    },
  };
}
