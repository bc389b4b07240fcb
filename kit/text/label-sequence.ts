/** A part of the labels in a range. Letters are stored as character codes. */
export type LabelSegment =
  | { type: 'static'; text: string }
  | { type: 'number'; start: number; end: number; zeroPadLength?: number }
  | { type: 'alpha'; start: number; end: number };

/** Characters at the same positions in the first and the last label, which form one segment. */
interface Run {
  type: LabelSegment['type'];
  first: string;
  last: string;
}

/** Kinds of characters that can be counted up. Both labels must have the same kind at the same position. */
const kinds = [
  { pattern: /^\d\d$/, type: 'number' },
  { pattern: /^[A-Z]{2}$/, type: 'alpha' },
  { pattern: /^[a-z]{2}$/, type: 'alpha' },
] as const;

/** Splits a range of labels, such as "AA001" to "AA100", into segments. Returns undefined when it is no range. */
export function parseLabelSequence(first: string | undefined, last: string | undefined): LabelSegment[] | undefined {
  if (!first || !last || first.length !== last.length) return undefined;
  const runs: Run[] = [];
  let lastKind: (typeof kinds)[number] | undefined;
  for (let index = 0; index < first.length; index++) {
    const from = first[index]!;
    const to = last[index]!;
    const kind = kinds.find(({ pattern }) => pattern.test(from + to));
    const run = runs.at(-1);
    // Equal characters are counted up too when they follow a counted one of their kind, like the 0 in "10" to "20".
    const isFixed = from === to && (!kind || kind !== lastKind || !run || run.type === 'static');
    const type = isFixed ? 'static' : kind?.type;
    if (!type) return undefined;
    if (run?.type === type && type !== 'alpha') {
      run.first += from;
      run.last += to;
    } else runs.push({ type, first: from, last: to });
    lastKind = kind;
  }
  const segments = runs.map(segmentOf);
  return segments.some((segment) => segment.type !== 'static' && segment.end < segment.start) ? undefined : segments;
}

function segmentOf({ type, first, last }: Run): LabelSegment {
  if (type === 'static') return { type, text: first };
  if (type === 'alpha') return { type, start: first.charCodeAt(0), end: last.charCodeAt(0) };
  return { type, start: Number(first), end: Number(last), zeroPadLength: first.length };
}

type Range = [first: string | undefined, last: string | undefined] | [segments: readonly LabelSegment[] | undefined];
const segmentsOf = ([first, last]: Range): readonly LabelSegment[] =>
  (typeof first === 'string' ? parseLabelSequence(first, last) : first) ?? [];

const valueCount = (segment: LabelSegment) =>
  segment.type === 'static' ? 1 : Math.max(0, segment.end - segment.start + 1) || 0;

/** Returns how many labels a range has. Check this before you generate them: there may be millions. */
export function countLabelSequence(...range: Range): number {
  const segments = segmentsOf(range);
  return segments.length ? segments.reduce((count, segment) => count * valueCount(segment), 1) : 0;
}

/** Returns all labels of a range. The last segment changes fastest. */
export function generateLabelSequence(...range: Range): string[] {
  const segments = segmentsOf(range);
  if (!segments.length) return [];
  return segments.reduce<string[]>(
    (labels, segment) => {
      const texts = textsOf(segment);
      return labels.flatMap((label) => texts.map((text) => label + text));
    },
    [''],
  );
}

function textsOf(segment: LabelSegment): string[] {
  if (segment.type === 'static') return [segment.text];
  const values = Array.from({ length: valueCount(segment) }, (_, index) => segment.start + index);
  if (segment.type === 'alpha') return values.map((code) => String.fromCharCode(code));
  const { start, end, zeroPadLength = Math.max(String(start).length, String(end).length) } = segment;
  return values.map((value) => String(value).padStart(zeroPadLength, '0'));
}
