import type { TDocumentDefinitions } from 'pdfmake/interfaces';

/** The content of a PDF file, in the words of the library. */
export type PdfDefinition = TDocumentDefinitions;

/** Loads the library and the fonts. */
export const loadPdfMaker = () => import('./pdfMaker');

/** Creates a PDF file and answers it as base64 text. The library and the fonts are loaded with the first file. */
export async function makePdf(definition: PdfDefinition): Promise<string> {
  const { createPdf } = await loadPdfMaker();
  return createPdf(definition);
}
