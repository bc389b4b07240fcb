import { xOf } from './scene.ts';
import type { Plot, TraceEvent } from './trace.ts';

export interface EventLabel {
  readonly event: TraceEvent;
  /** Where the event stands, and where its number does: moved aside when the next one is too close. */
  readonly x: number;
  readonly textX: number;
}

type Group = readonly { readonly event: TraceEvent; readonly x: number }[];

const textWidth = ({ number }: TraceEvent) => 5 + 7 * number.length; // px, with a gap
const widthOf = (group: Group) => group.reduce((sum, { event }) => sum + textWidth(event), 0);
/** A group of touching texts stands around the middle of its events. */
const leftOf = (group: Group) => group.reduce((sum, { x }) => sum + x, 0) / group.length - widthOf(group) / 2;

/** Numbers above the plot, also for events a little before its start; neighbours don't cover each other. */
export function placeLabels(events: readonly TraceEvent[], plot: Plot): EventLabel[] {
  const before = Math.min(0.1, (20 / plot.width) * (plot.right - plot.left)); // km; no further than the axis
  const groups: Group[] = [];
  const shown = events
    .filter(({ km }) => km >= plot.left - before && km <= plot.right)
    .map((event) => ({ event, x: xOf(plot, event.km) }))
    .sort((one, other) => one.x - other.x);
  for (const label of shown) {
    let group: Group = [label];
    for (let last = groups.at(-1); last && leftOf(last) + widthOf(last) > leftOf(group); last = groups.at(-1))
      group = [...groups.pop()!, ...group];
    groups.push(group);
  }
  return groups.flatMap((group) => {
    let right = leftOf(group);
    return group.map(({ event, x }) => {
      right += textWidth(event);
      return { event, x, textX: right - textWidth(event) / 2 };
    });
  });
}
