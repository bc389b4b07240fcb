import type { Window } from '#charts/trace/plot';
import type { MarkerKey, Markers } from '#readings/trace/trace';

type Range = Pick<Window, 'left' | 'right'>;
type Locked = ReadonlySet<MarkerKey>;

/** Markers of an edited result whose range has changed: those outside come back in. */
export function keepInRange(markers: Markers, { left, right }: Range): Markers {
  const inside = (km: number) => km >= left && km <= right;
  if (Object.values(markers).every(inside)) return markers;
  const edge = { a: left, A: left, c: (left + right) / 2, B: right, b: right };
  const kept = { ...markers };
  for (const key of Object.keys(edge) as MarkerKey[]) if (!inside(kept[key])) kept[key] = edge[key];
  kept.A += kept.A === left ? nudge(left) : 0;
  kept.B -= kept.B === right ? nudge(right) : 0;
  return kept;
}
const nudge = (km: number) => (Math.abs(km) || 1) * Number.EPSILON;

/** Puts all five in order again, once a, b and c come back after A and B could move past them. */
export function restoreOrder(markers: Markers, { left, right }: Range, locked: Locked): Markers {
  const gap = 0.0001 * (right - left);
  let { a, A, c, B, b } = markers;
  if (A >= B) [A, B] = [left + 0.25 * (right - left), left + 0.75 * (right - left)];
  if (c <= A + gap || c >= B - gap) c = (A + B) / 2;
  if (A >= c - gap) {
    if (locked.has('A')) c = A + gap;
    else A = c - gap;
  }
  if (c >= B - gap) {
    if (locked.has('B')) c = B - gap;
    else B = c + gap;
  }
  A = Math.min(A, c - gap);
  B = Math.max(B, c + gap);
  if (a >= A - gap) a = Math.max(left, A - gap);
  if (b <= B + gap) b = Math.min(right, B + gap);
  return { a, A, c, B, b };
}

/** Brings markers that lie outside the window back into view, locked ones too. */
export function bringIntoWindow(markers: Markers, { left, right }: Range): Markers {
  const span = right - left;
  const outside = (km: number) => km < left || km > right;
  const hold = (km: number) => Math.min(right, Math.max(left, km));
  let { a, A, c, B, b } = markers;
  if (outside(a)) a = left;
  if (outside(b)) b = right;
  if (outside(A)) A = hold(Math.min(left + 0.25 * span, outside(B) ? Infinity : B - 0.01 * span));
  if (outside(B)) B = hold(Math.max(left + 0.75 * span, outside(A) ? -Infinity : A + 0.01 * span));
  if (outside(c)) c = (left + right) / 2;
  return { a, A, c, B, b };
}

/** Takes over the markers proposed by a trace's events; locked ones stay, and the others keep their side of them. */
export function takeMarkers(markers: Markers, proposed: Markers, locked: Locked): Markers {
  const gap = 1e-9; // km
  const taken = { ...proposed };
  for (const key of locked) taken[key] = markers[key];
  const part = (left: MarkerKey, right: MarkerKey, first: MarkerKey) => {
    if (taken[left] < taken[right]) return;
    const second = first === left ? right : left;
    const moved = !locked.has(first) ? first : !locked.has(second) ? second : undefined;
    if (moved === left) taken[left] = taken[right] - gap;
    if (moved === right) taken[right] = taken[left] + gap;
  };
  part('a', 'A', 'a');
  part('A', 'B', 'A');
  part('B', 'b', 'b');
  part('A', 'B', 'A');

  if (!locked.has('c')) return { ...taken, c: (taken.A + taken.B) / 2 };
  if (taken.A >= taken.c - gap) {
    taken.A = taken.c - gap;
    taken.a = Math.min(taken.a, taken.A - gap);
  }
  if (taken.B <= taken.c + gap) {
    taken.B = taken.c + gap;
    taken.b = Math.max(taken.b, taken.B + gap);
  }
  return taken;
}
