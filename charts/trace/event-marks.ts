import type { EventMark } from './scene.ts';

/** Returns the marks of one trace's events as two paths: strokes through the trace, and squares for cables. */
export function eventMarkPaths(events: readonly EventMark[], trace: number) {
  let strokes = '';
  let cables = '';
  for (const { x, y, event, ...mark } of events) {
    if (mark.trace !== trace) continue;
    if (event.cable) cables += `M${x - 2.5} ${y - 2.5}h5v5h-5z`;
    else strokes += `M${x} ${y - 8}v16`;
  }
  return { strokes, cables };
}
