/*
 * Writes a short grey video in the YUV4MPEG2 format, which Chromium plays in place of a real
 * camera. A frame starts as plain white brightness, a QR code is drawn into it if a text is given,
 * and the result replaces the whole file.
 */
import { readFile, writeFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';

const [WIDTH, HEIGHT] = [640, 480];
const WHITE = 235;

/** Chromium plays this file whenever it starts its camera. */
export const cameraArguments = (file: string) => [
  '--use-fake-device-for-media-stream',
  `--use-file-for-fake-video-capture=${file}`,
];

/** Makes the camera see a QR code with this text, or a white wall. It takes effect when the camera starts next. */
export async function showToCamera(file: string, code = ''): Promise<void> {
  const brightness = Buffer.alloc(WIDTH * HEIGHT, WHITE);
  if (code) await drawCode(brightness, code);
  // With 4:2:0 sampling each of the two colour planes holds a quarter of the pixels, together
  // 153,600 bytes. The value 128 means no colour.
  const colour = Buffer.alloc((WIDTH * HEIGHT) / 2, 128);
  const frame = Buffer.concat([Buffer.from('FRAME\n'), brightness, colour]);
  const head = Buffer.from(`YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 Ip A1:1 C420\n`);
  await writeFile(file, Buffer.concat([head, frame, frame]));
}

async function drawCode(brightness: Buffer, code: string) {
  const wasm = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm');
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(await readFile(wasm)).buffer } });
  const { symbol } = await writeBarcode(code, { format: 'QRCode', scale: 1 });
  // Whole pixels per module keep the edges sharp: a symbol 29 high gets floor(336 / 29) = 11, so
  // it is 319 pixels high and starts at row 80.
  const size = Math.floor((0.7 * HEIGHT) / symbol.height);
  const left = (WIDTH - symbol.width * size) >> 1;
  const top = (HEIGHT - symbol.height * size) >> 1;
  for (let y = 0; y < symbol.height * size; y++)
    for (let x = 0; x < symbol.width * size; x++) {
      const isDark = !symbol.data[Math.floor(y / size) * symbol.width + Math.floor(x / size)];
      if (isDark) brightness[(top + y) * WIDTH + left + x] = 16;
    }
}
