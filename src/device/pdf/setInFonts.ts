/** Tells which signs a font has. */
export interface Font {
  name: string;
  has: (sign: string) => boolean;
}

/** A part of a document, as far as it can contain texts. */
interface Part {
  text?: Inline | Inline[];
  table?: { body?: unknown };
  [name: string]: unknown;
}

/** A piece of a line, alone or with a look of its own. */
type Inline = string | number | { text: string };

/** Latin letters and signs, which the first font has. */
const latin = /^[\n\x20-\x7e\xa0-\xac\xae-\xff]*$/;
/** Signs that only change how others look, such as those inside of an emoji. */
const invisible = /\p{Default_Ignorable_Code_Point}/gu;
/**
 * The places between a digit and a number in a circle or the fraction that the fonts lack. Written out, they would become one
 * number.
 */
const betweenNumbers = /(?<=[①-⒛⓪㉑-㉟㊱-㊿])(?=[\d①-⒛⓪㉑-㉟㊱-㊿])|(?<=\d)(?=[①-⒛⓪㉑-㉟㊱-㊿⅒])/g;
const characters = new Intl.Segmenter(undefined, { granularity: 'grapheme' });

/**
 * Sets all texts of a document in fonts that have their signs, since the PDF library prints empty boxes for others. What
 * no font has is written out, such as "℃" as "°C", or becomes a "?", so that the reader sees that something is missing.
 */
export function setInFonts(content: unknown, fonts: Font[]): unknown {
  if (Array.isArray(content)) return content.map(part => setInFonts(part, fonts));
  if (typeof content === 'string') return { text: split(content, fonts) };
  if (typeof content !== 'object' || content === null) return content;

  const part: Part = { ...content };
  for (const name of ['stack', 'columns', 'ul', 'ol'])
    if (part[name]) part[name] = setInFonts(part[name], fonts);
  if (part.table) part.table = { ...part.table, body: setInFonts(part.table.body, fonts) };
  if (part.text !== undefined) part.text = [part.text].flat().flatMap(inline => split(inline, fonts));
  return part;
}

/** Splits a text into pieces that each have one font. They keep the look of the text. */
function split(inline: Inline, fonts: Font[]) {
  const { text, ...look } = typeof inline === 'object' ? inline : { text: String(inline) };
  if (latin.test(text)) return [{ ...look, text }];
  const pieces: { text: string; font?: string }[] = [];
  const findFont = (signs: string) =>
    fonts.find(({ has }) => Array.from(signs).every(sign => sign === '\n' || has(sign)));
  // The fonts lack some blanks, and accents that aren't part of their letter.
  const plain = text
    .normalize('NFC')
    .replace(/[^\S\n\xa0]/g, ' ')
    .replace(betweenNumbers, ' ');
  for (const { segment } of characters.segment(plain)) {
    const signs = segment.replace(invisible, '');
    // Of an emoji or a letter that consists of several signs, only a part could be written out.
    const writtenOut = Array.from(signs).length === 1 ? signs.normalize('NFKC') : signs;
    const printed = [signs, writtenOut].find(findFont) ?? '?';
    const font = (findFont(printed) ?? fonts[0])?.name;
    const last = pieces.at(-1);
    if (last?.font === font && last) last.text += printed;
    else pieces.push({ ...look, text: printed, font });
  }
  return pieces;
}
