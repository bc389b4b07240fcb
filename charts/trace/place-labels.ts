import { xOf, type Plot } from './plot.ts';
import type { EventReading } from '#readings/events/read-events';

export interface EventLabel {
  readonly event: EventReading;
  readonly x: number; // px
  /** Middle of the number, which is moved aside when another one is too close. */
  readonly textX: number;
}

type Group = readonly { readonly event: EventReading; readonly x: number }[];

const MAX_OUTSIDE_PX = 12; // how far numbers may reach beyond the plot
const MAX_ASIDE_PX = 50; // a number further from its event would seem to belong to another

const textWidth = ({ number }: EventReading) => 5 + 7 * number.length; // px, with a gap
const widthOf = (group: Group) => group.reduce((sum, { event }) => sum + textWidth(event), 0);
/** Returns the left edge of a group of touching numbers, which is centred above its events. */
function leftOf(group: Group, { width }: Plot) {
  const left = group.reduce((sum, { x }) => sum + x, 0) / group.length - widthOf(group) / 2;
  return Math.max(-MAX_OUTSIDE_PX, Math.min(left, width + MAX_OUTSIDE_PX - widthOf(group)));
}

/**
 * Places the numbers of events above the plot, so that none covers another. Events slightly left of the plot have a
 * number, too. Where events are crowded, only some have one until the user zooms in.
 */
export function placeLabels(events: readonly EventReading[], plot: Plot): EventLabel[] {
  const outsideKm = Math.min(0.1, (20 / plot.width) * (plot.right - plot.left)); // at most 20 px, beside the axis
  const shown = events
    .filter(({ km }) => km >= plot.left - outsideKm && km <= plot.right)
    .map((event) => ({ event, x: xOf(plot, event.km) }))
    .sort((one, other) => one.x - other.x);
  return groupTouching(shown, plot).flatMap((group) => {
    let right = leftOf(group, plot);
    return group.map(({ event, x }) => {
      right += textWidth(event);
      return { event, x, textX: right - textWidth(event) / 2 };
    });
  });
}

function groupTouching(labels: Group, plot: Plot): Group[] {
  const groups: Group[] = [];
  for (const label of labels) {
    let group: Group = [label];
    let previous = groups.at(-1);
    while (previous && leftOf(previous, plot) + widthOf(previous) > leftOf(group, plot)) {
      group = [...previous, ...group];
      groups.pop();
      previous = groups.at(-1);
    }
    groups.push(group);
  }
  const isCrowded = (group: Group) => {
    const eventsWidth = group.at(-1)!.x - group[0]!.x;
    const maxWidth = Math.min(eventsWidth + 2 * MAX_ASIDE_PX, plot.width + 2 * MAX_OUTSIDE_PX);
    return group.length > 2 && widthOf(group) > maxWidth;
  };
  if (!groups.some(isCrowded)) return groups;
  const fewer = groups.flatMap((group) => (isCrowded(group) ? everySecond(group) : group));
  return groupTouching(fewer, plot);
}

/** Always keeps the first and the last event, which may be the ends of the fibre. */
const everySecond = (group: Group) => group.filter((_, index) => index % 2 === 0 || index === group.length - 1);
