import { marks } from '~/device/pdf/pageBreaks';
import type { TextKey } from '~/i18n';
import type { Node, Part } from './content';

/** A cell without lines around it. */
export const bare = [false, false, false, false];

/** The space above a section. There is none below it, since that could begin an empty page. */
export const sectionGap = 20;

export const title = ($translation: TextKey): Part => ({ $translation, style: 'title' });

/**
 * Puts parts side by side. Their widths are shares of the line. Other kinds of widths would let a long word push the
 * parts beside it off the page.
 */
export function line(parts: (Part & { width: number })[]): Part {
  const total = parts.reduce((sum, { width }) => sum + width, 0);
  return {
    columns: parts.map(part => ({ ...part, width: `${(100 * part.width) / total}%` })),
    columnGap: 8,
  };
}

/** A value beside its label, which takes this share of the line, in percent. */
export const field = ($translation: TextKey, text: string, share: number): Part =>
  line([
    { $translation, style: 'desc', width: share },
    { text, style: 'value', width: 100 - share },
  ]);

/** About how many lines a part has; rather too many, since it may share its line with others. */
const countLines = (node: Node): number => {
  if (typeof node === 'string')
    return node.split('\n').reduce((lines, text) => lines + Math.ceil(text.length / 70), 0);
  if (Array.isArray(node)) return node.reduce<number>((lines, part) => lines + countLines(part), 0);
  return node ? countLines([node.text, ...(node.stack ?? []), ...(node.columns ?? [])]) : 0;
};

/** A row with more lines may be split. A page has 60, but in a narrow column a text needs more than are counted. */
const LONG = 25;

/**
 * Rows below a title, on a coloured ground. Only a long row is split between two pages. The title, and the head if there is
 * one, stay with the first row and are repeated on each further page.
 */
export function section(key: TextKey, rows: Part[], head?: Part): Part {
  const isLong = rows.map(row => countLines(row) > LONG);
  const hasLong = isLong.includes(true);
  const inside = (part: Part, isLast = false): Part[] => [
    { stack: [part], border: bare, margin: [14, 0, 14, isLast ? 10 : 0] },
  ];
  const content: Part = {
    table: {
      widths: ['100%'],
      headerRows: head ? 2 : 1,
      // The library would begin a long row on a page of its own, and leave the title behind.
      keepWithHeaderRows: isLong[0] ? 0 : 1,
      dontBreakRows: !hasLong,
      body: [
        [{ ...title(key), border: bare, margin: [0, 8, 0, 10] }],
        ...(head ? [inside(head, !rows.length)] : []),
        ...rows.map((row, index) =>
          inside(
            { stack: [row], style: marks.row, unbreakable: hasLong && !isLong[index] },
            index === rows.length - 1,
          ),
        ),
      ],
    },
  };
  return {
    style: marks.section,
    margin: [10, sectionGap, 10, 0],
    table: {
      widths: ['100%'],
      body: [[{ ...content, style: 'greyBackground', border: bare, margin: [5, 0, 5, 0] }]],
    },
  };
}

/** A column of a list. */
export interface Column<Entry> {
  title?: TextKey;
  /**
   * In points, wide enough for the longest word, date or amount. What the line has left is shared out. It has 478 points
   * in all, with 8 between two columns. If they need more, make room in a column of free text.
   */
  width: number;
  value: (entry: Entry) => string;
}

/** A section with one row for each entry. `below` adds parts to a row, under its columns. */
export function list<Entry>(
  key: TextKey,
  columns: Column<Entry>[],
  entries: Entry[],
  below: (entry: Entry, next?: Entry) => Part[] = () => [],
): Part {
  const titles = columns.map(({ title, width }) => ({
    ...(title ? { $translation: title } : { text: '' }),
    width,
  }));
  const head = { ...line(titles), style: 'tableHeader', border: [false, true, false, true] };
  const rows = entries.map((entry, index) => ({
    style: 'tableValue',
    stack: [
      line(columns.map(({ value, width }) => ({ text: value(entry), width }))),
      ...below(entry, entries[index + 1]),
    ],
  }));
  // The lines of the head are a little longer than the rows.
  return section(key, rows, { margin: [-5, 0, -5, 0], table: { widths: ['100%'], body: [[head]] } });
}
