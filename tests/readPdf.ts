import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { toBytes } from '~/device/base64';

/** A piece of a line, and where it stands: in points from the left edge of its page. */
interface PlacedText {
  text: string;
  left: number;
  right: number;
}

/**
 * Reads a PDF file, given as base64 text: its text, with one blank between its pieces, the number of its pictures, and
 * the pieces of each page.
 */
export async function readPdf(base64 = '') {
  const loading = getDocument({ data: toBytes(base64), verbosity: 0 });
  const pdf = await loading.promise;
  const read = await Promise.all(
    Array.from({ length: pdf.numPages }, async (_, index) => {
      const page = await pdf.getPage(index + 1);
      const [{ items }, { fnArray }] = await Promise.all([page.getTextContent(), page.getOperatorList()]);
      return {
        texts: items.flatMap((item): PlacedText[] => {
          if (!('str' in item) || !item.str.trim()) return [];
          const [left = 0] = item.transform.slice(4);
          return [{ text: item.str.trim(), left, right: left + item.width }];
        }),
        pictures: fnArray.filter(name => name === OPS.paintImageXObject).length,
      };
    }),
  );
  await loading.destroy();
  const pages = read.map(({ texts }) => texts);
  return {
    text: pages
      .flat()
      .map(({ text }) => text)
      .join(' '),
    pictures: read.reduce((sum, { pictures }) => sum + pictures, 0),
    pages,
  };
}
