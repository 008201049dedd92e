import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { toBytes } from '~/device/base64';

/** The text of a PDF file, with one blank between its pieces, and the number of its pictures. The file is base64 text. */
export async function readPdf(base64 = ''): Promise<{ text: string; pictures: number }> {
  const loading = getDocument({ data: toBytes(base64), verbosity: 0 });
  const pdf = await loading.promise;
  const pages = await Promise.all(
    Array.from({ length: pdf.numPages }, async (_, index) => {
      const page = await pdf.getPage(index + 1);
      const [{ items }, { fnArray }] = await Promise.all([page.getTextContent(), page.getOperatorList()]);
      return {
        texts: items.flatMap(item => ('str' in item && item.str.trim()) || []),
        pictures: fnArray.filter(name => name === OPS.paintImageXObject).length,
      };
    }),
  );
  await loading.destroy();
  return {
    text: pages.flatMap(({ texts }) => texts).join(' '),
    pictures: pages.reduce((sum, { pictures }) => sum + pictures, 0),
  };
}
