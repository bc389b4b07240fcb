import { isSwitchedOn } from './feature-switches.ts';

/** How the rows of a project were loaded the last time. */
export interface CacheStatus {
  /** Whether the cache was switched on. If not, there is no message about the load. */
  enabled: boolean;
  lastLoadTime: number; // ms
  wasFromCache: boolean;
  resultCount: number;
}

const FAST_LOAD_MS = 500;
const MEDIUM_LOAD_MS = 2000;
const MAX_CACHED_LOAD_MS = 100;
const MIN_CACHED_RESULTS = 100;

export const isCacheEnabled = () => isSwitchedOn('useProjectCache');

/** Guesses from the load time whether rows came from the host's cache, since the host doesn't say so. */
export const isFromCache = (loadTimeMs: number, resultCount: number) =>
  isCacheEnabled() && loadTimeMs < MAX_CACHED_LOAD_MS && resultCount > MIN_CACHED_RESULTS;

/** Like `isFromCache`, for a load that has just ended. `startTime` is the `performance.now()` of its start. */
export const detectCacheFromLogs = (startTime: number, resultCount: number) =>
  isFromCache(performance.now() - startTime, resultCount);

export class CacheTracker {
  private status: CacheStatus = { enabled: false, lastLoadTime: 0, wasFromCache: false, resultCount: 0 };

  recordLoad(resultCount: number, lastLoadTime: number, wasFromCache: boolean) {
    this.status = { enabled: isCacheEnabled(), lastLoadTime, wasFromCache, resultCount };
  }

  getStatus = (): CacheStatus => ({ ...this.status });
  wasFastLoad = () => this.status.wasFromCache || this.status.lastLoadTime < FAST_LOAD_MS;

  getCacheMessage(): string {
    const { enabled, wasFromCache, resultCount, lastLoadTime } = this.status;
    if (!enabled) return '';
    const time = `${Math.round(lastLoadTime)}ms`;
    return wasFromCache ? `Loaded from cache in ${time}` : `Loaded ${resultCount} results in ${time}`;
  }
}

export const cacheTracker = new CacheTracker();

export function getCacheIndicator(): string {
  const { enabled, wasFromCache, lastLoadTime } = cacheTracker.getStatus();
  if (!enabled) return '';
  if (wasFromCache) return '💾';
  if (lastLoadTime < FAST_LOAD_MS) return '⚡';
  return lastLoadTime < MEDIUM_LOAD_MS ? '🔄' : '⏳';
}

export function getCacheStatsMessage(): string {
  const { enabled, wasFromCache, resultCount, lastLoadTime } = cacheTracker.getStatus();
  if (!enabled) return 'Cache disabled';
  return `${wasFromCache ? 'Cached' : 'Loaded'}: ${resultCount} results (${Math.round(lastLoadTime)}ms)`;
}
