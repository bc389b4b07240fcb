import { DestroyRef, inject } from '@angular/core';
import type { StoredChanges } from '#bridge/db';
import { takeTurns } from '#kit/work/in-turn';
import { listen } from '../bridge.ts';
import { RunningWork } from '../running-work.service.ts';

/** How long the screens wait before they reload again, while changes keep coming. */
const BETWEEN_RELOADS_MS = 1000;
type Follower = (changes: StoredChanges) => Promise<void>;

/**
 * Tells the screens what any part of the program has written to the store: the first change at once, later ones at most
 * once a second.
 */
export function storedChanges() {
  const followers: Follower[] = [];
  let changesToShow: StoredChanges[] = [];
  let runningChanges = 0;
  const inTurn = takeTurns();
  let lastShownAt = -BETWEEN_RELOADS_MS;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const stopListening = listen('stored-changes', (changes) => {
    changesToShow.push(changes);
    timer ??= setTimeout(showUnlessWorking, Math.max(0, lastShownAt + BETWEEN_RELOADS_MS - performance.now()));
  });
  inject(DestroyRef).onDestroy(stopListening);
  inject(RunningWork).follow(() => runningChanges > 0, $localize`Results are being imported, merged or changed.`);

  function showUnlessWorking() {
    timer = undefined;
    if (!runningChanges) void showChanges(); // otherwise `asOneChange` shows them at its end
  }

  async function show(): Promise<void> {
    clearTimeout(timer);
    timer = undefined;
    if (!changesToShow.length) return;
    const changes = merge(changesToShow);
    changesToShow = [];
    await Promise.all(followers.map((follow) => follow(changes)));
    lastShownAt = performance.now();
  }

  /** To be called after a change. Resolves when the screens show everything that has been written so far. */
  const showChanges = () => inTurn(show);

  return {
    followChanges: (follower: Follower) => void followers.push(follower),
    showChanges,
    /** Runs `work`. However often it writes, the screens reload only once, at its end. Resolves after the reload. */
    async asOneChange<Result>(work: () => Promise<Result>): Promise<Result> {
      runningChanges++;
      try {
        return await work();
      } finally {
        runningChanges--;
        await showChanges();
      }
    },
  };
}
export type ChangesToShow = ReturnType<typeof storedChanges>;

const merge = (all: readonly StoredChanges[]): StoredChanges => ({
  tree: all.some(({ tree }) => tree),
  nodes: [...new Set(all.flatMap(({ nodes }) => nodes))],
  results: [...new Set(all.flatMap(({ results }) => results))],
  settings: all.some(({ settings }) => settings),
});
