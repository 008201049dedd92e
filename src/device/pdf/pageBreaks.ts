import type { Node, NodeQueries } from 'pdfmake/interfaces';

/** What the library's types don't mention: a table can have an id of its own. */
interface Placed extends Node {
  table?: Node['table'] & { id?: string };
}

/** By these names as their `style` sections and their rows are found again. They have no look of their own. */
export const marks = { section: 'section', row: 'row' };

/** A group of nodes starts on a new page if it doesn't fit on this one, and a section if only its title does. */
export const startsPage = (
  { id, table, style, pageNumbers }: Placed,
  { getFollowingNodesOnPage }: NodeQueries,
): boolean =>
  pageNumbers.length > 1 &&
  ([id, table?.id].includes('group') ||
    (style === marks.section && !getFollowingNodesOnPage().some(node => node.style === marks.row)));
