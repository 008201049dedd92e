/*
 * Draws generated labels onto a canvas, turned or flattened, and passes it to the reader in place
 * of a camera picture. The tests compare the text read with the text written, and the slanted ones
 * also accept that nothing is found.
 */
import { expect, test } from 'vitest';
import { prepareZXingModule, type WriterOptions, writeBarcode } from 'zxing-wasm/writer';
import wasmUrl from 'zxing-wasm/writer/zxing_writer.wasm?url';
import { startReading } from './codes';

// Has to run before the first label is written, since the writer then loads its WebAssembly file
// from this address.
prepareZXingModule({ overrides: { locateFile: () => wasmUrl } });

type Format = WriterOptions['format'];

/** Answers what the scanner reads from a label that is turned by some degrees, or lower than usual. */
async function scan(format: Format, text: string, degrees = 0, height = 1, readCode = startReading()) {
  const { image } = await writeBarcode(text, { format, scale: 3 });
  const label = await createImageBitmap(image as Blob);
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 500;
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  context.fillStyle = 'white';
  context.fillRect(0, 0, 500, 500);
  // With the origin in the middle, the label turns around its own centre. The scaling acts before
  // the turn, so a lowered label keeps its right angles.
  context.translate(250, 250);
  context.rotate((degrees * Math.PI) / 180);
  context.scale(1, height);
  context.drawImage(label, -label.width / 2, -label.height / 2);
  return readCode(canvas);
}

test.each<[Format, string, string]>([
  ['Code39', 'AB/C12', 'AB/C12'],
  ['Code39', 'CG5872', 'CG5872'],
  ['Code39', 'M-51220 ', 'M-51220'],
  // Some codes consist of several fields with a control sign after each.
  ['QRCode', '\nM 51220\x1d\r\n', 'M 51220\x1d'],
])('reads a label in %s with %j', async (format, text, code) => {
  // Spaces and line breaks around the text are dropped, but the control sign at its end stays.
  expect(await scan(format, text)).toBe(code);
});

test.each<[Format, string]>([
  ['ITF', '93843919'],
  ['ITF', '12345678'],
  ['EAN13', '5572417845116'],
  ['EAN13', '0375792420566'],
  ['PDF417', 'H6HN7UPRD'],
])('reads a slanted label in %s with %s as a whole or not at all', async (format, text) => {
  const codes = new Set<string | undefined>();
  // One reader serves all 46 angles, so anything it keeps between pictures is tested too.
  const readCode = startReading();
  for (let degrees = -60; degrees <= 120; degrees += 4)
    codes.add(await scan(format, text, degrees, 1, readCode));
  // A single wrong or partial text would add a third entry. The label must also be read at least
  // once and missed at least once.
  expect(codes).toEqual(new Set([text, undefined]));
});

test('reads a low label that is held a few degrees slanted', async () => {
  expect(await scan('ITF', '7201934465', 6, 0.3)).toBe('7201934465');
});
