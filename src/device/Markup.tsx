import DOMPurify from 'dompurify';
import { type MouseEvent, useMemo } from 'react';
import { keepReadable } from './colours';

/** The allowed elements. Of all others only the text is kept. */
export const tags = [
  ...['h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'p', 'div', 'span', 'br', 'hr', 'blockquote', 'pre', 'center'],
  ...['b', 'strong', 'i', 'em', 'small', 'sub', 'sup', 'code', 'font'],
  ...['u', 'ins', 's', 'strike', 'del', 'mark'],
  ...['ul', 'ol', 'li', 'dl', 'dt', 'dd', 'a', 'img'],
  ...['table', 'caption', 'colgroup', 'col', 'thead', 'tbody', 'tfoot', 'tr', 'th', 'td'],
];
const attributes = ['href', 'src', 'alt', 'title', 'width', 'height', 'align', 'color', 'bgcolor', 'style'];
const lists = ['type', 'start', 'value'];
const cells = ['colspan', 'rowspan'];

/** The allowed styles. None of them can load a picture, move a text or place it over something else. */
const styles = [
  ...['color', 'background-color', 'font-weight', 'font-size', 'text-align'],
  ...['text-decoration-line', 'list-style-type'],
];

const pictures = /^(https:|data:image\/(png|jpeg|gif|webp)[;,])/i;

let purifier: typeof DOMPurify | undefined;

function createPurifier() {
  const created = DOMPurify();
  created.addHook('afterSanitizeAttributes', element => {
    if (element.hasAttribute('style')) {
      const { style } = element as HTMLElement;
      // Without its line, a link would look like the text around it.
      if (style.textDecorationLine === 'none') style.textDecorationLine = '';
      const kept = styles.flatMap(
        name => style.getPropertyValue(name) && `${name}: ${style.getPropertyValue(name)}`,
      );
      element.setAttribute('style', kept.filter(Boolean).join('; '));
    }
    // A table gets narrower where the screen has no room for it. In WebKit its own width would win over a `max-width`.
    if (element.matches('table[width]:not([width*="%"], td *, th *)')) {
      const width = Number.parseFloat(element.getAttribute('width') as string);
      if (width > 0) (element as HTMLElement).style.width = `min(${width}px, 100%)`;
    }
    // A picture that gets narrower keeps its proportions. Those of a line across the text aren't known.
    if (element.matches('img:not([width*="%"], [height*="%"])')) {
      const toPoints = (name: string) => Number.parseFloat(element.getAttribute(name) ?? '');
      const [width, height] = [toPoints('width'), toPoints('height')];
      if (width > 0 && height > 0) {
        (element as HTMLElement).style.aspectRatio = `${width} / ${height}`;
        element.removeAttribute('height');
      }
    }
    if (!pictures.test(element.getAttribute('src') ?? '')) element.removeAttribute('src');
    if (element.hasAttribute('href')) {
      element.setAttribute('target', '_blank');
      element.setAttribute('rel', 'noopener');
    }
  });
  return created;
}

function clean(html: string) {
  purifier ??= createPurifier();
  const text = purifier.sanitize(html, {
    ALLOWED_TAGS: tags,
    ALLOWED_ATTR: [...attributes, ...lists, ...cells],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    RETURN_DOM: true,
  }) as HTMLElement;
  keepReadable(text);
  text.querySelectorAll<HTMLTableElement>('table:not(table table)').forEach(frameTable);
  return text.innerHTML;
}

/** Puts a table into a frame in which it can be scrolled sideways. `look.css` draws a shadow where there is more. */
function frameTable(table: HTMLTableElement) {
  const frame = document.createElement('div');
  frame.className = 'wide';
  // Other texts flow around the frame as they would around the table.
  if (table.matches('[align="left" i], [align="right" i]')) {
    frame.style.cssFloat = table.align;
    frame.style.width = table.style.width || table.width;
    table.style.width = '100%';
    table.removeAttribute('align');
  }
  table.replaceWith(frame);
  frame.append(table);
}

interface MarkupProps {
  html: string;
  /** Called with the address of a pressed link. */
  onLink: (address: string) => void;
}

/**
 * Shows rich text from users or the office. It can contain texts, tables and pictures, but can't run scripts or cover
 * other parts of the app.
 */
export function Markup({ html, onLink }: MarkupProps) {
  const __html = useMemo(() => clean(html), [html]);
  function press(event: MouseEvent) {
    const address = (event.target as Element).closest('a')?.getAttribute('href');
    if (!address) return;
    event.preventDefault();
    onLink(address);
  }
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: a link turns the Enter key into a click
    // biome-ignore lint/a11y/noStaticElementInteractions: only the links within are pressed
    // biome-ignore lint/security/noDangerouslySetInnerHtml: it has just been cleaned
    <div className="markup" onClick={press} dangerouslySetInnerHTML={{ __html }} />
  );
}
