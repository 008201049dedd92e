import DOMPurify from 'dompurify';
import { tags } from './Markup';

/** The last place up to this one at which a text can be cut without halving a sign, such as an emoji. */
const findCut = (text: string, place: number) => new Intl.Segmenter().segment(text).containing(place)?.index;

/** The beginning of a text, if it is longer than this. */
export const shorten = (text: string, most: number) =>
  text.length > most ? `${text.slice(0, findCut(text, most))}...` : undefined;

/**
 * The beginning of rich text, if more letters than this are shown. A text with a picture or a table is its own beginning,
 * since these can be larger than the room for it.
 */
export function shortenMarkup(html: string, most: number) {
  if (html.length <= most) return;
  const shown = DOMPurify.sanitize(html, { ALLOWED_TAGS: tags, RETURN_DOM: true }) as HTMLElement;
  const text = shown.textContent;
  // Several blanks and line ends are shown as one blank.
  const beginning = text.match(new RegExp(`^\\s*(?=\\S)(\\S|\\s+(?=\\S)){${most}}(?=\\s*\\S)`))?.[0];
  if (!beginning) return shown.querySelector('img, table') ? html : undefined;
  let end = findCut(text, beginning.length) ?? 0;
  const parts = document.createTreeWalker(shown, NodeFilter.SHOW_TEXT);
  let part = parts.nextNode() as Text;
  while (part.length < end) {
    end -= part.length;
    part = parts.nextNode() as Text;
  }
  const rest = document.createRange();
  rest.setStart(part, end);
  rest.setEndAfter(shown.lastChild as Node);
  rest.deleteContents();
  part.appendData('...');
  return shown.innerHTML;
}
