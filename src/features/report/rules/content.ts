import { getGlobalT, type TextKey } from '~/i18n';
import type { FormValues } from './formEntries';
import { fillTemplate, forJson } from './template';

interface Marks {
  /** A template that gives JSON. The nodes in it take the place of this one. */
  $json?: string;
  /** A template for the node's text. */
  $text?: string;
  /** The key of the node's text in the language of the document. */
  $translation?: TextKey;
  /** The same for the label of a text that follows on its line: "Comment: ". Some texts already end with a colon. */
  $label?: TextKey;
  /** The id of the form entry whose value is the node's text. */
  $form?: string;
}

/**
 * A part of a document, in the words of the PDF library. The marks that begin with "$" are resolved by `toContent`
 * before the library gets the document.
 */
export interface Part extends Marks {
  text?: string | Node[];
  stack?: Node[];
  columns?: Node[];
  columnGap?: number;
  ul?: Node[];
  ol?: Node[];
  table?: {
    widths?: string | string[];
    body: Node[][];
    id?: string;
    /** The number of rows that are repeated on each page. */
    headerRows?: number;
    /** The number of rows that stay on the page of the repeated ones. */
    keepWithHeaderRows?: number;
    dontBreakRows?: boolean;
  };
  /** The look of a table. It has lines unless this says otherwise. */
  layout?: 'noBorders';
  /** A data URL, or a template for one. */
  image?: string;
  width?: number | string;
  fit?: [number, number];
  margin?: number | number[];
  /** Left, top, right, bottom. */
  border?: boolean[];
  colSpan?: number;
  alignment?: 'center' | 'right';
  fontSize?: number;
  style?: string | string[];
  id?: string;
  unbreakable?: boolean;
  /** In the header and footer: shows the number of the page and of all pages. */
  isPageNumber?: boolean;
}

export type Node = string | Part | Node[] | null | undefined;

/** What the marks of a document refer to. */
interface Source {
  language: string;
  data: object;
  forms?: FormValues;
}

/**
 * Resolves the marks of a node and everything inside it. The result shares nothing with the node, since the PDF library
 * writes into what it gets.
 */
export function toContent(node: Node, source: Source): Node {
  if (typeof node === 'string' || node === null) return node;
  if (Array.isArray(node)) return node.map(part => toContent(part, source));
  if (typeof node !== 'object') return undefined;

  const { $json, $text, $translation, $label, $form, ...part } = node;
  if ($json) {
    const found = JSON.parse(fillTemplate($json, source.data, forJson));
    return toContent([found].flat(), source);
  }
  if ($text) part.text = fillTemplate($text, source.data);
  if ($translation) part.text = getGlobalT()($translation, { lng: source.language });
  if ($label) part.text = getGlobalT()($label, { lng: source.language }).replace(/[\s:]*$/, ': ');
  if ($form) {
    const value = source.forms?.[$form];
    if (value === undefined && !part.text) return `form id is not defined: ${$form}`;
    return { ...structuredClone(part), text: value === undefined ? '' : (value as string) };
  }

  const { text, table, image, columns, stack, ul, ol, ...look } = part;
  const list = (nodes: Node[]) => nodes.map(inner => toContent(inner, source));
  const copy: Part = structuredClone(look);
  if (Array.isArray(text)) return { ...copy, text: list(text) };
  if (text !== undefined) copy.text = text;
  if (table)
    return { ...copy, table: { ...structuredClone({ ...table, body: [] }), body: table.body.map(list) } };
  if ('image' in part) {
    const address = fillTemplate(image ?? '', source.data);
    return address ? { ...copy, image: address } : { ...copy, text: ' ' };
  }
  if (columns) return { ...copy, columns: list(columns) };
  if (stack) return { ...copy, stack: list(stack) };
  if (ul) return { ...copy, ul: list(ul) };
  if (ol) return { ...copy, ol: list(ol) };
  return copy;
}
