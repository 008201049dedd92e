import signs from '@fontsource/dejavu-mono/files/dejavu-mono-latin-400-normal.woff?inline';
import emoji from '@fontsource/noto-emoji/files/noto-emoji-2-400-normal.woff?inline';
import faces from '@fontsource/noto-emoji/files/noto-emoji-9-400-normal.woff?inline';
import medium from 'pdfmake/build/fonts/Roboto/Roboto-Medium.ttf?inline';
import regular from 'pdfmake/build/fonts/Roboto/Roboto-Regular.ttf?inline';
import pdfMaker from 'pdfmake/build/pdfmake';
import type { Content } from 'pdfmake/interfaces';
import type { PdfDefinition } from './makePdf';
import { startsPage } from './pageBreaks';
import { type Font, setInFonts } from './setInFonts';

/**
 * Each font with its bold version. A sign is printed in the first font that has it: most in Roboto, then ✓, → and ⌀, then
 * ✅ and the like, and at last faces and hands.
 */
const fonts = {
  Roboto: [regular, medium],
  Signs: [signs, signs],
  Emoji: [emoji, emoji],
  Faces: [faces, faces],
};

const toBase64 = (dataUrl: string) => dataUrl.slice(dataUrl.indexOf(',') + 1);

for (const [name, [normal = '', bold = '']] of Object.entries(fonts)) {
  const files = { normal: `${name}.normal`, bold: `${name}.bold` };
  pdfMaker.addVirtualFileSystem({ [files.normal]: toBase64(normal), [files.bold]: toBase64(bold) });
  pdfMaker.addFonts({ [name]: { ...files, italics: files.normal, bolditalics: files.bold } });
}
// A file contains only what the app puts into it, so nothing has to be fetched or read for it.
pdfMaker.setUrlAccessPolicy(() => false);

/** What the library's types don't mention: a document gives the fonts that it has read. */
interface FontReader {
  provideFont: (name: string) => { font: { hasGlyphForCodePoint: (code: number) => boolean } };
}

async function readFonts(): Promise<Font[]> {
  const reader = (await pdfMaker.createPdf({ content: '' }).getStream()) as unknown as FontReader;
  return Object.keys(fonts).map(name => {
    const { font } = reader.provideFont(name);
    return { name, has: sign => font.hasGlyphForCodePoint(sign.codePointAt(0) ?? 0) };
  });
}

let read: Promise<Font[]> | undefined;

/** Creates a PDF file whose texts are set in the fonts above, and answers it as base64 text. */
export async function createPdf({ content, header, footer, ...more }: PdfDefinition): Promise<string> {
  read ??= readFonts();
  const found = await read;
  const set = (part: unknown) => setInFonts(part, found) as Content;
  const onEachPage = (part: unknown) => (page: number, pages: number) =>
    part ? set(numberPage(part, `${page}/${pages}`)) : undefined;
  const definition = {
    ...more,
    content: set(content),
    header: onEachPage(header),
    footer: onEachPage(footer),
    pageBreakBefore: startsPage,
  };
  return pdfMaker.createPdf(definition).getBase64();
}

/** Answers a copy for one page, since the library writes into what it gets. */
const numberPage = (part: unknown, text: string): unknown =>
  JSON.parse(JSON.stringify(part), (_, inner) => (inner?.isPageNumber ? { ...inner, text } : inner));
