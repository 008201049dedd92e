import signs from '@fontsource/dejavu-mono/files/dejavu-mono-latin-400-normal.woff?inline';
import emoji from '@fontsource/noto-emoji/files/noto-emoji-2-400-normal.woff?inline';
import faces from '@fontsource/noto-emoji/files/noto-emoji-9-400-normal.woff?inline';
import medium from 'pdfmake/build/fonts/Roboto/Roboto-Medium.ttf?inline';
import regular from 'pdfmake/build/fonts/Roboto/Roboto-Regular.ttf?inline';
import pdfMaker from 'pdfmake/build/pdfmake';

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

/** Tells which signs a font has. */
export interface Font {
  name: string;
  has: (sign: string) => boolean;
}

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

/** The fonts, in the order in which they are searched for a sign. */
export function getFonts(): Promise<Font[]> {
  read ??= readFonts();
  return read;
}

export { pdfMaker };
