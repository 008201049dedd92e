import type { TDocumentDefinitions } from 'pdfmake/interfaces';
import { setInFonts } from './setInFonts';

/** The content of a PDF file, in the words of the library. */
export type PdfDefinition = TDocumentDefinitions;

/** Loads the library. */
export const loadPdfMaker = () => import('./pdfMaker');

/** Creates a PDF file and answers it as base64 text. The library and the fonts are loaded with the first file. */
export async function makePdf({ content, header, footer, ...definition }: PdfDefinition): Promise<string> {
  const { pdfMaker, getFonts } = await loadPdfMaker();
  const fonts = await getFonts();
  const set = <Content>(part: Content) => setInFonts(part, fonts) as Content;
  const onEachPage = (part: typeof header): typeof header =>
    typeof part === 'function' ? (...page) => set(part(...page)) : set(part);
  return pdfMaker
    .createPdf({
      ...definition,
      content: set(content),
      header: onEachPage(header),
      footer: onEachPage(footer),
    })
    .getBase64();
}
