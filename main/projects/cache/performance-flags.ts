import type { Log } from '../../log.ts';

/** Fixed when the program is built. Only the flags for the cache and the log have an effect. */
export const PERFORMANCE_FLAGS = {
  useOptimizedQuery: true,
  useLazyColumns: true,
  useOptimizedDedup: true,
  useVirtualization: true,
  useProgressiveParsing: true,
  progressiveParsingYieldInterval: 50,
  progressiveParsingProgressInterval: 25,
  useProjectCache: true,
  cacheMaxProjects: 20,
  /** An entry expires this many milliseconds after it was stored. */
  cacheTTL: 300_000,
  enablePerformanceLogging: false,
};
export type PerformanceFlags = typeof PERFORMANCE_FLAGS;

export const isOptimizationEnabled = (name: keyof PerformanceFlags, flags = PERFORMANCE_FLAGS): boolean =>
  flags[name] === true;

export function logPerformance(
  operation: string,
  durationMs: number,
  details: unknown,
  log: Pick<Log, 'info'>,
  flags = PERFORMANCE_FLAGS,
): void {
  if (flags.enablePerformanceLogging) log.info(`[PERFORMANCE] ${operation}: ${durationMs.toFixed(2)}ms`, details);
}

/** Returns options for a grid with many rows, under the names that the grid component has for them. */
export function getVirtualizationSettings(flags = PERFORMANCE_FLAGS): {
  enabled: boolean;
  settings: Readonly<Record<string, number | boolean>>;
} {
  if (!flags.useVirtualization) return { enabled: false, settings: {} };
  return {
    enabled: true,
    settings: {
      rowBuffer: 10,
      suppressRowVirtualisation: false,
      suppressColumnVirtualisation: false,
      animateRows: false,
      suppressAnimationFrame: false,
      debounceVerticalScrollbar: true,
      maxBlocksInCache: 2,
      suppressColumnMoveAnimation: true,
      suppressDragLeaveHidesColumns: true,
    },
  };
}
