import { bisectLeft } from 'd3-array';
import type { Plot } from './plot.ts';
import type { Trace } from '#readings/trace/trace';

/**
 * Returns a trace, or the part between two distances, as an SVG path in tenths of a pixel. The path has only the lowest
 * and the highest sample of each step, which is at least 2 px wide.
 */
export function curvePath(
  { km, db }: Trace,
  { left, right, bottom, top, width, height }: Plot,
  from = left,
  to = right,
): string {
  const tenthsPerKm = (10 * width) / (right - left);
  const tenthsPerDb = (10 * height) / (top - bottom);
  // steps count from 0 km, so that panning doesn't regroup samples
  const stepKm = (right - left) / Math.min(width / 2, 600);
  let path = '';
  let lastX = 0;
  let lastY = 0;
  const addSample = (i: number) => {
    const x = Math.round((km[i]! - left) * tenthsPerKm);
    const y = Math.round((top - db[i]!) * tenthsPerDb);
    path += `${path ? 'l' : 'm'}${x - lastX} ${y - lastY}`;
    lastX = x;
    lastY = y;
  };

  const end = Math.min(bisectLeft(km, to) + 1, km.length);
  let i = Math.max(bisectLeft(km, from) - 1, 0);
  while (i < end) {
    const nextStepKm = (Math.floor(km[i]! / stepKm) + 1) * stepKm;
    let low = i;
    let high = i;
    for (i++; i < end && km[i]! < nextStepKm; i++) {
      if (db[i]! < db[low]!) low = i;
      else if (db[i]! > db[high]!) high = i;
    }
    if ((db[high]! - db[low]!) * tenthsPerDb < 5) addSample(i - 1);
    else {
      addSample(Math.min(low, high));
      addSample(Math.max(low, high));
    }
  }
  return path;
}
