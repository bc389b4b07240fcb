import { xOf } from './scene.ts';
import type { Plot, TraceEvent } from './trace.ts';

export interface EventLabel {
  readonly event: TraceEvent;
  /** Where the event stands, and where its number does: moved aside when the next one is too close. */
  readonly x: number;
  readonly textX: number;
}

/** Numbers above the plot, also for events a little before its start; neighbours don't cover each other. */
export function placeLabels(events: readonly TraceEvent[], plot: Plot): EventLabel[] {
  const before = Math.min(0.1, (20 / plot.width) * (plot.right - plot.left)); // km; no further than the axis
  const placed = events
    .filter(({ km }) => km >= plot.left - before && km <= plot.right)
    .map((event) => ({ event, x: xOf(plot, event.km) }))
    .sort((one, other) => one.x - other.x);

  // Groups of touching texts share the room around their common middle.
  const groups: { from: number; width: number; members: typeof placed }[] = [];
  for (const label of placed) {
    const width = 5 + 7 * label.event.number.length;
    let group = { from: label.x - width / 2, width, members: [label] };
    for (let last = groups.at(-1); last && last.from + last.width > group.from; last = groups.at(-1)) {
      groups.pop();
      const members = [...last.members, ...group.members];
      const middle = members.reduce((sum, { x }) => sum + x, 0) / members.length;
      const both = last.width + group.width;
      group = { from: middle - both / 2, width: both, members };
    }
    groups.push(group);
  }
  return groups.flatMap(({ from, members }) =>
    members.map(({ event, x }) => {
      const width = 5 + 7 * event.number.length;
      const textX = members.length > 1 ? from + width / 2 : x;
      from += width;
      return { event, x, textX };
    }),
  );
}
