/*
 * Makes whole PDF files and reads their texts back, so that the choice of fonts and the
 * replacement of signs are checked together.
 */
import { expect, test } from 'vitest';
import { readPdf } from '~tests/readPdf';
import { makePdf } from './makePdf';

test.each([
  ['Łódź äß ½ ±0.5 mm ≤ 3 Ω', 'Łódź äß ½ ±0.5 mm ≤ 3 Ω'],
  ['✓ tight → ⌀ 12 mm ☑', '✓ tight → ⌀ 12 mm ☑'],
  ['All good 👍 ✅ ⚠️', 'All good 👍 ✅ ⚠'],
  // What no font has.
  ['水泵 is 👨‍👩‍👧', '?? is ?'],
  ['21.5 ℃ on 12 ㎡ ≠ 12 m² ½ ™', '21.5 °C on 12 m2 ≠ 12 m² ½ ™'],
  // Accents that stand alone, a tab and a narrow blank, as in pasted texts.
  ['\u200b', ''],
  ['e\u0301te\u0301\t5\u202fbar', 'été 5 bar'],
])('%s is printed as %s', async (text, printed) => {
  const small = { text: [{ text, fontSize: 8 }] };
  const file = await makePdf({
    header: text,
    content: [text, { text, bold: true }, small, { ul: [text] }, { table: { body: [[text]] } }],
  });
  const pieces = (await readPdf(file)).text.replaceAll(' ', '');
  // The text stands in six places: header, plain, bold, small, list and table. Blanks and the
  // bullet of the list don't count.
  expect(pieces.replaceAll('•', '')).toBe(printed.replaceAll(' ', '').repeat(6));
});

// Without the added blanks "①②" would become "12", and "2⅒" would read as 21⁄10.
test('numbers that are written out stay apart from others', async () => {
  const file = await makePdf({ content: 'Valves ①② at 3㉑⓪, ④5 and 2⅒ bar' });
  expect((await readPdf(file)).text).toBe('Valves 1 2 at 3 21 0, 4 5 and 2 1⁄10 bar');
});
