import type { TDocumentDefinitions } from 'pdfmake/interfaces';

/** The content of a PDF file, in the words of the library. */
export type PdfDefinition = TDocumentDefinitions;

/** Loads the library. */
export const loadPdfMaker = () => import('./pdfMaker');

/** Creates a PDF file and answers it as base64 text. The library is loaded with the first file. */
export async function makePdf(definition: PdfDefinition): Promise<string> {
  const { pdfMaker } = await loadPdfMaker();
  return pdfMaker.createPdf(definition).getBase64();
}
