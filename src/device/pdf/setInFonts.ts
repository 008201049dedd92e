import type { Font } from './pdfMaker';

/** A part of a document, as far as it can contain texts. */
interface Part {
  text?: Inline | Inline[];
  stack?: unknown;
  columns?: unknown;
  ul?: unknown;
  ol?: unknown;
  table?: { body?: unknown };
}

type Inline = string | { text: string };

/** Latin letters and signs, which the first font has. */
const latin = /^[\n\x20-\x7e\xa0-\xac\xae-\xff]*$/;
/** Signs that only change how others look, such as those inside of an emoji. */
const invisible = /\p{Default_Ignorable_Code_Point}/gu;
const characters = new Intl.Segmenter(undefined, { granularity: 'grapheme' });

/**
 * Sets all texts of a document in fonts that have their signs, since the PDF library prints empty boxes for others. What
 * no font has becomes a "?", so that the reader sees that something is missing.
 */
export function setInFonts(content: unknown, fonts: Font[]): unknown {
  const set = (part: unknown) => setInFonts(part, fonts);
  if (typeof content === 'string') return latin.test(content) ? content : { text: split(content, fonts) };
  if (Array.isArray(content)) return content.map(set);
  if (typeof content !== 'object' || content === null) return content;

  const { text, table, ...part } = content as Part;
  const result: Record<string, unknown> = { ...part };
  for (const name of ['stack', 'columns', 'ul', 'ol'] as const)
    if (part[name]) result[name] = set(part[name]);
  if (table) result.table = { ...table, body: set(table.body) };
  if (typeof text === 'string') result.text = latin.test(text) ? text : split(text, fonts);
  if (Array.isArray(text))
    result.text = text.flatMap(inline =>
      typeof inline === 'string'
        ? split(inline, fonts)
        : split(inline.text, fonts).map(piece => ({ ...inline, ...piece })),
    );
  return result;
}

/** Splits a text into pieces that each have one font. */
function split(text: string, fonts: Font[]) {
  const pieces: { text: string; font?: string }[] = [];
  // The fonts lack some blanks, and accents that aren't part of their letter.
  for (const { segment } of characters.segment(text.normalize('NFC').replace(/[^\S\n\xa0]/g, ' '))) {
    const signs = Array.from(segment.replace(invisible, ''));
    const found = fonts.find(({ has }) => signs.every(sign => sign === '\n' || has(sign)));
    const printed = found ? signs.join('') : '?';
    const font = (found ?? fonts[0])?.name;
    const last = pieces.at(-1);
    if (last?.font === font && last) last.text += printed;
    else pieces.push({ text: printed, font });
  }
  return pieces.length ? pieces : [{ text: '' }];
}
