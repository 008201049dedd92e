/*
 * Shows a small handwritten PDF in the view and checks in the DOM what a user would get: the text
 * layer, the page width, the links and one pixel of the canvas. The file goes in as a data URL, so
 * a test makes another file by replacing a few characters. Reading and drawing take time, so the
 * tests poll until the expected state is there.
 */
import { expect, it } from 'vitest';
import { show } from '~tests/show';
import { PdfView } from './PdfView';

/**
 * A grey square in JPEG 2000, the format of many scanned pages. Its decoder is one of the files that are loaded when
 * they are needed.
 */
const scan = `FF4F FF51 0029 0000 00000008 00000008 00000000 00000000 00000008 00000008 00000000 00000000 0001 07 01 01
FF52 000C 00 00 0001 00 00 04 04 00 01 FF5C 0004 40 40 FF90 000A 0000 0000000F 00 01 FF93 00 FFD9>`;
/**
 * The picture covers 50 to 150 of the page's 200 points both ways, so the middle of the page, at
 * 100, lies in the grey square. The text stands above it at 180.
 */
const content = 'BT /F 12 Tf 10 180 Td (Plate of the pump) Tj ET 100 0 0 100 50 50 cm /I Do';
/**
 * There is no table of byte offsets, so the library has to search for the objects, and a test can
 * put in a word of another length. The start action and the second link would both set the title
 * to "run".
 */
const file = `%PDF-1.7
1 0 obj <</Type/Catalog/Pages 2 0 R/OpenAction<</S/JavaScript/JS(document.title = "run")>>>> endobj
2 0 obj <</Type/Pages/Kids[3 0 R]/Count 1>> endobj
3 0 obj <</Type/Page/Parent 2 0 R/MediaBox[0 0 200 200]/Contents 4 0 R/Annots[7 0 R 8 0 R]
/Resources<</Font<</F 5 0 R>>/XObject<</I 6 0 R>>>>>> endobj
4 0 obj <</Length ${content.length}>> stream
${content}
endstream endobj
5 0 obj <</Type/Font/Subtype/Type1/BaseFont/Helvetica>> endobj
6 0 obj <</Type/XObject/Subtype/Image/Width 8/Height 8/ColorSpace/DeviceGray/BitsPerComponent 8
/Filter[/ASCIIHexDecode/JPXDecode]/Length ${scan.length}>> stream
${scan}
endstream endobj
7 0 obj <</Type/Annot/Subtype/Link/Rect[0 0 200 40]/A<</S/URI/URI(https://pump.example/)>>>> endobj
8 0 obj <</Type/Annot/Subtype/Link/Rect[0 170 200 200]/A<</S/URI/URI(javascript:document.title="run")>>>> endobj
trailer <</Root 1 0 R>>
%%EOF`;

const toSource = (content: string) => `data:application/pdf;base64,${btoa(content)}`;
const find = (selector: string) => document.querySelector<HTMLElement>(selector);
/**
 * Is 0 without a page and also while the page is hidden.
 */
const pageWidth = () => Math.round(find('.page')?.getBoundingClientRect().width ?? 0);

it('shows texts and scanned pages, zooms, reports pressed links and runs no scripts', async () => {
  const links: string[] = [];
  const loaded: number[][] = [];
  const { title } = document;
  const view = (scale: number) => (
    <PdfView
      source={toSource(file)}
      scale={scale}
      onLink={link => links.push(link)}
      onLoad={() => loaded.push(middle())}
    />
  );
  const update = show(view(1));
  await expect.poll(() => find('.textLayer')?.textContent).toBe('Plate of the pump');
  expect(pageWidth()).toBe(innerWidth);
  // A single entry shows that `onLoad` ran once, and that the picture was already drawn by then.
  await expect.poll(() => loaded).toEqual([[128, 128, 128, 255]]);

  await expect.poll(() => find('.annotationLayer a')).toBeTruthy();
  const found = [...document.querySelectorAll<HTMLAnchorElement>('.annotationLayer a')];
  for (const link of found) link.click();
  // Each link that was found is pressed, but only the web address may arrive, not the one with a
  // script.
  expect(links).toEqual(['https://pump.example/']);
  expect(document.title).toBe(title);

  // The source stays the same, so the open file is only zoomed and not read again.
  update(view(2));
  await expect.poll(pageWidth).toBe(2 * innerWidth);
});

/**
 * Reads red, green, blue and opacity of the pixel in the middle of the first canvas, for 800 by
 * 600 the one at 400, 300. Without a canvas the answer is empty, so a poll goes on.
 */
function middle() {
  const canvas = document.querySelector('canvas');
  const [x = 0, y = 0] = [canvas?.width, canvas?.height].map(size => (size ?? 0) / 2);
  return Array.from(canvas?.getContext('2d')?.getImageData(x, y, 1, 1).data ?? []);
}

// An empty file can't be parsed at all. In the other one the list of pages leads to object 9,
// which doesn't exist.
it.each([
  ['that is empty', ''],
  ['whose list of pages is damaged', file.replace('Kids[3 0 R]', 'Kids[9 0 R]')],
])('reports a file %s', async (_, content) => {
  const failures: unknown[] = [];
  show(
    <PdfView
      source={toSource(content)}
      onLink={() => undefined}
      onError={failure => failures.push(failure)}
    />,
  );
  await expect.poll(() => failures).toHaveLength(1);
});

it('shows another file in place of the first', async () => {
  const view = (content: string) => <PdfView source={toSource(content)} onLink={() => undefined} />;
  const update = show(view(file));
  await expect.poll(() => find('.textLayer')?.textContent).toBe('Plate of the pump');
  update(view(file.replace('Plate of the pump', 'Plate of the tank')));
  // The old page stays in sight until the new file is read, so the first polls may still find the
  // pump.
  await expect.poll(() => find('.textLayer')?.textContent).toBe('Plate of the tank');
});

it('reads nothing while it is hidden, and then the newest file', async () => {
  const view = (isShown: boolean, text: string, scale = 1) => (
    <div style={{ display: isShown ? 'block' : 'none' }}>
      <PdfView source={toSource(file.replace('pump', text))} scale={scale} onLink={() => undefined} />
    </div>
  );
  const update = show(view(false, 'tank'));
  // This one needs as long as the hidden one would.
  const shown: boolean[] = [];
  show(<PdfView source={toSource(file)} onLink={() => undefined} onLoad={() => shown.push(true)} />);
  await expect.poll(() => shown).toHaveLength(1);
  // The one page belongs to the visible view, so the hidden one has read nothing.
  expect(document.querySelectorAll('.page')).toHaveLength(1);

  update(view(false, 'valve'));
  update(view(true, 'valve'));
  const texts = () => [...document.querySelectorAll('.page')].map(page => page.textContent);
  await expect.poll(texts).toEqual(['Plate of the valve', 'Plate of the pump']);
  expect(pageWidth()).toBe(innerWidth);
  const page = find('.page');
  // The zoom changes while the container has no width. The scale is kept and applied once the
  // container is shown.
  update(view(false, 'valve', 2));
  await expect.poll(pageWidth).toBe(0);
  update(view(true, 'valve', 2));
  await expect.poll(pageWidth).toBe(2 * innerWidth);
  // Opening a file replaces its pages, so the same element proves that the file stayed open while
  // it was hidden.
  expect(find('.page')).toBe(page);
});

it('draws the pages again that the browser has lost, and keeps the place', async () => {
  const loaded: unknown[] = [];
  show(
    <PdfView
      source={toSource(file)}
      scale={3}
      onLink={() => undefined}
      onLoad={() => loaded.push(middle())}
    />,
  );
  await expect.poll(() => loaded).toHaveLength(1);
  const scroller = find('.pdfViewer')?.parentElement;
  scroller?.scrollTo(40, 150);
  const canvas = document.querySelector('canvas');
  // Clears the grey, so that the poll below can't succeed with the old picture.
  canvas?.getContext('2d')?.reset();
  // The event doesn't bubble. The view hears it because it listens on the parent in the capture
  // phase.
  canvas?.dispatchEvent(new Event('contextrestored'));
  await expect.poll(middle).toEqual([128, 128, 128, 255]);
  expect([scroller?.scrollLeft, scroller?.scrollTop]).toEqual([40, 150]);
  // Drawing lost pages again is not reported as another load.
  expect(loaded).toHaveLength(1);
});
