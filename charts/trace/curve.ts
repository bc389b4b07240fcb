import { bisectLeft } from 'd3-array';
import type { Plot } from './plot.ts';
import type { Trace } from '#readings/trace/trace';

/** SVG path of a trace, or of a part of it, in tenths of a pixel: the lowest and the highest sample of each step. */
export function curvePath(
  { km, db }: Trace,
  { left, right, bottom, top, width, height }: Plot,
  from = left,
  to = right,
): string {
  const perKm = (10 * width) / (right - left);
  const perDb = (10 * height) / (top - bottom);
  const step = (right - left) / Math.min(width / 2, 600); // km, counted from 0 so that panning keeps the groups
  let path = '';
  let lastX = 0;
  let lastY = 0;
  const add = (i: number) => {
    const x = Math.round((km[i]! - left) * perKm);
    const y = Math.round((top - db[i]!) * perDb);
    path += `${path ? 'l' : 'm'}${x - lastX} ${y - lastY}`;
    lastX = x;
    lastY = y;
  };

  const end = Math.min(bisectLeft(km, to) + 1, km.length);
  let i = Math.max(bisectLeft(km, from) - 1, 0);
  while (i < end) {
    const edge = (Math.floor(km[i]! / step) + 1) * step;
    let low = i;
    let high = i;
    for (i++; i < end && km[i]! < edge; i++) {
      if (db[i]! < db[low]!) low = i;
      else if (db[i]! > db[high]!) high = i;
    }
    if ((db[high]! - db[low]!) * perDb < 5) add(i - 1);
    else {
      add(Math.min(low, high));
      add(Math.max(low, high));
    }
  }
  return path;
}
