/**
 * The ways to lay out the tables of a rich text, from the widest to the narrowest: with inner tables as wide as the author
 * wants, with whole words, with some letters in each column, and with at least one. `look.css` has their styles.
 */
const ways = ['given', 'words', 'parts', 'letters'];

/** Keeps the tables of a rich text in the widest way for which there is room. Answers a function that ends this. */
export function fitTables(text: HTMLElement): () => void {
  const tables = [...text.querySelectorAll('table')];
  if (!tables.length) return () => undefined;

  function layOut() {
    for (const picture of text.querySelectorAll('img')) {
      const width = Number(picture.getAttribute('width')) || picture.naturalWidth;
      // Beside whole words, it would otherwise shrink to nothing.
      picture.style.setProperty('--least', `${Math.min(width, 60)}px`);
    }
    for (const way of ways) {
      text.dataset.tables = way;
      const { left, right } = text.getBoundingClientRect();
      const isOutside = (table: Element) => {
        const box = table.getBoundingClientRect();
        return box.left < left - 1 || box.right > right + 1;
      };
      if (!tables.some(isOutside)) return;
    }
  }

  layOut();
  // If the height changed within the observer's own call, the browser would report an error.
  const resizing = new ResizeObserver(() => requestAnimationFrame(layOut));
  resizing.observe(text);
  // Pictures tell their widths late, or show a text in their place.
  text.addEventListener('load', layOut, true);
  text.addEventListener('error', layOut, true);
  return () => {
    resizing.disconnect();
    text.removeEventListener('load', layOut, true);
    text.removeEventListener('error', layOut, true);
  };
}
