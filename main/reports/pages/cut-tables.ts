import type { Cell, Table } from './page-parts.ts';

/** Between the margins of the smaller paper; pixels as all that follows. */
const [upright, landscape] = [
  { width: 703, height: 955 },
  { width: 980, height: 690 },
];
/** Of a report. */
const HEAD = 105;
/** More cells in one document would take a browser more than a gigabyte. */
const CELLS = 8000;
/** Longer texts take several lines, or the table would be wider than the page. */
export const LONG = 30;

/**
 * Spreads tables over documents that are printed one by one. Those longer than a page are cut where it ends, so that they
 * read on; their columns are as wide everywhere.
 */
export function cutTables(tables: readonly Table[], isLandscape: boolean): Table[][] {
  const { width, height } = isLandscape ? landscape : upright;
  const pieces: Table[] = [];
  let room = height - HEAD;
  for (const table of tables) {
    const { top, heights, widest } = measure(table, width);
    const whole = top + sum(heights);
    if (whole <= height) {
      pieces.push(table);
      room = (whole <= room ? room : height) - whole;
      continue;
    }
    let startsPage = room < height / 3;
    room = (startsPage ? height : room) - top;
    let from = 0;
    heights.forEach((each, place) => {
      if (each > room && place > from) {
        pieces.push({ ...table, widest, startsPage, rows: table.rows.slice(from, place) });
        [from, startsPage, room] = [place, true, height - top];
      }
      room -= each;
    });
    pieces.push({ ...table, widest, startsPage, rows: table.rows.slice(from) });
  }
  return documentsOf(pieces);
}

function documentsOf(pieces: readonly Table[]): Table[][] {
  const documents: Table[][] = [[]];
  let cells = 0;
  for (const piece of pieces) {
    const isFull = piece.startsPage && cells > CELLS;
    if (isFull) documents.push([]);
    documents.at(-1)!.push(isFull ? { ...piece, startsPage: false } : piece);
    cells = (isFull ? 0 : cells) + piece.rows.length * piece.head.length;
  }
  return documents;
}

/** About how high title with header and each row will be; rather too high than too low. */
function measure(table: Table, width: number) {
  const { head, rows, fontSize = 7.5, padding = 2.5 } = table;
  const line = 1.8 * fontSize;
  const letters = width / (0.7 * fontSize);
  const widest = head.map((_, column) =>
    rows.map((row) => row[column]!).reduce((one, other) => (other.text.length > one.text.length ? other : one)),
  );
  const needed = sum(head.map(({ text }, column) => 3 + Math.max(text.length, widest[column]!.text.length)));
  // Long texts share what the other columns leave.
  const [long, short] = [true, false].map((isLong) => widest.filter(({ text }) => text.length > LONG === isLong));
  const inLong = Math.max(LONG, (letters - sum(short!.map(({ text }) => 3 + text.length))) / long!.length);
  const linesOf = (row: readonly Cell[]) => Math.max(...row.map(({ text }) => Math.ceil(text.length / inLong)), 1);
  return {
    top: 40 + line * (needed > letters ? 4 : 1),
    heights: rows.map((row) => 2 * padding + 1 + line * linesOf(row)),
    widest,
  };
}

const sum = (values: readonly number[]) => values.reduce((whole, value) => whole + value, 0);
