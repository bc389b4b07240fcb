import type { ResultsGridRow } from '#cdm';
import type { Log } from '../../log.ts';
import { logPerformance, PERFORMANCE_FLAGS, type PerformanceFlags } from './performance-flags.ts';

interface ProjectCacheEntry {
  /** Identifier of a project or folder. */
  projectId: string;
  data: readonly ResultsGridRow[];
  timestamp: number;
  accessCount: number;
  lastAccessed: number;
  sizeBytes: number;
}

export interface ProjectCacheStats {
  projectCount: number;
  totalSize: number;
  totalResults: number;
  projects: { id: string; resultCount: number; size: number; age: number; accessCount: number }[];
}

/** A query for the rows of a node. It becomes outdated when something below the node changes while it runs. */
interface RunningQuery {
  readonly id: string;
  outdated: boolean;
}

/** Memory that a typical result takes, for logs and statistics only. */
const RESULT_BYTES = 75 * 1024;

/** Keeps the grid rows of projects and folders for a few minutes. Readers get their own lists, but share the rows. */
export class ProjectCache {
  private readonly cache = new Map<string, ProjectCacheEntry>();
  /** Least recently used first. */
  private accessOrder: string[] = [];
  private readonly runningQueries = new Set<RunningQuery>();
  private readonly log: Pick<Log, 'info'>;
  private readonly flags: PerformanceFlags;

  constructor(log: Pick<Log, 'info'>, flags = PERFORMANCE_FLAGS) {
    this.log = log;
    this.flags = flags;
  }

  get(id: string): ResultsGridRow[] | null {
    const entry = this.flags.useProjectCache ? this.cache.get(id) : undefined;
    if (!entry) return null;
    const age = Date.now() - entry.timestamp;
    if (age > this.flags.cacheTTL) {
      this.log.info(`[Cache] EXPIRED: Project ${id} (age: ${(age / 1000).toFixed(1)}s)`);
      this.invalidateEntry(id);
      return null;
    }
    entry.accessCount++;
    entry.lastAccessed = Date.now();
    this.updateAccessOrder(id);
    return [...entry.data];
  }

  set(id: string, rows: readonly ResultsGridRow[]): void {
    if (!this.flags.useProjectCache) return;
    if (this.cache.size >= this.flags.cacheMaxProjects && !this.cache.has(id)) this.evictLRU();
    const now = Date.now();
    this.cache.set(id, {
      projectId: id,
      data: [...rows],
      timestamp: now,
      accessCount: 1,
      lastAccessed: now,
      sizeBytes: this.estimateSize(rows),
    });
    this.updateAccessOrder(id);
  }

  /** Returns the rows of a node from the cache, or fetches them. Keeps them unless they changed during the fetch. */
  async withCache(
    id: string,
    fetch: () => Promise<readonly ResultsGridRow[]>,
    description = 'rows',
  ): Promise<readonly ResultsGridRow[]> {
    const cached = this.get(id);
    if (cached) {
      logPerformance(`${description} (cached)`, 0, { id, rows: cached.length }, this.log, this.flags);
      return cached;
    }
    const start = performance.now();
    const query = { id, outdated: false };
    this.runningQueries.add(query);
    try {
      const rows = await fetch();
      if (!query.outdated) this.set(id, rows);
      const details = { id, rows: rows.length };
      logPerformance(`${description} (fetched)`, performance.now() - start, details, this.log, this.flags);
      return rows;
    } finally {
      this.runningQueries.delete(query);
    }
  }

  invalidate(id: string): void {
    for (const query of this.runningQueries) if (query.id === id) query.outdated = true;
    this.invalidateEntry(id);
  }

  clear(): void {
    for (const query of this.runningQueries) query.outdated = true;
    this.log.info(`[Cache] CLEARED: Removed ${this.cache.size} cached projects`);
    this.cache.clear();
    this.accessOrder = [];
  }

  cleanupExpired(): void {
    const now = Date.now();
    const expired = [...this.cache.values()].filter(({ timestamp }) => now - timestamp > this.flags.cacheTTL);
    for (const { projectId } of expired) this.invalidateEntry(projectId);
    if (expired.length) this.log.info(`[Cache] CLEANUP: Removed ${expired.length} expired entries`);
  }

  evictLRU(): void {
    const id = this.accessOrder[0];
    if (id === undefined) return;
    const entry = this.cache.get(id);
    if (entry) {
      const idle = ((Date.now() - entry.lastAccessed) / 1000).toFixed(1);
      const size = `${entry.data.length} results, ${this.formatBytes(entry.sizeBytes)}`;
      this.log.info(`[Cache] EVICTED (LRU): Project ${id} (${size}, last access: ${idle}s ago)`);
    }
    this.invalidateEntry(id);
  }

  getStats(): ProjectCacheStats {
    const projects = [...this.cache.values()].map((entry) => ({
      id: entry.projectId,
      resultCount: entry.data.length,
      size: entry.sizeBytes,
      age: Date.now() - entry.timestamp,
      accessCount: entry.accessCount,
    }));
    return {
      projectCount: projects.length,
      totalSize: projects.reduce((sum, { size }) => sum + size, 0),
      totalResults: projects.reduce((sum, { resultCount }) => sum + resultCount, 0),
      projects,
    };
  }

  updateAccessOrder(id: string): void {
    this.removeFromAccessOrder(id);
    this.accessOrder.push(id);
  }

  removeFromAccessOrder(id: string): void {
    this.accessOrder = this.accessOrder.filter((other) => other !== id);
  }

  estimateSize(rows: readonly ResultsGridRow[]): number {
    return rows.length * RESULT_BYTES;
  }

  formatBytes(bytes: number): string {
    if (!bytes) return '0 B';
    const power = Math.min(3, Math.floor(Math.log(bytes) / Math.log(1024)));
    return `${Number((bytes / 1024 ** power).toFixed(2))} ${['B', 'KB', 'MB', 'GB'][power]}`;
  }

  private invalidateEntry(id: string): void {
    this.cache.delete(id);
    this.removeFromAccessOrder(id);
  }
}
