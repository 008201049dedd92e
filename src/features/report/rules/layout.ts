import type { TextKey } from '~/i18n';
import type { Part } from './content';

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

/**
 * Rows below a title, on a coloured ground. A row isn't split unless it is longer than a page. The title, and the head if
 * there is one, stay with the first row and are repeated on each further page.
 */
export function section(key: TextKey, rows: Part[], head?: Part): Part {
  const inside = (part: Part, isLast = false): Part[] => [
    { stack: [part], border: bare, margin: [14, 0, 14, isLast ? 10 : 0] },
  ];
  const content: Part = {
    table: {
      widths: ['100%'],
      headerRows: head ? 2 : 1,
      keepWithHeaderRows: 1,
      dontBreakRows: true,
      body: [
        [{ ...title(key), border: bare, margin: [0, 8, 0, 10] }],
        ...(head ? [inside(head, !rows.length)] : []),
        ...rows.map((row, index) => inside(row, index === rows.length - 1)),
      ],
    },
  };
  return {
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
