/*
 * Paints pictures in the browser, splices camera data into their bytes and sends them the way of
 * the user's own files, through `choosePictures` and then `readPictures`. The base64 that comes
 * back is decoded again, so that the checks see the type, size and bytes of the result. One test
 * covers what is kept, scaled or written anew, the other what is refused.
 */
import { expect, test } from 'vitest';
import { giveFiles } from '~tests/giveFiles';
import { toBytes } from '../base64';
import { type ChosenPicture, choosePictures, readPictures } from './choosePictures';

const settings = { maxWidth: 200, maxHeight: 100, quality: 0.6 };

async function paint(width: number, height: number, type: string) {
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d')?.fillRect(0, 0, width, height / 2);
  return new Uint8Array(await (await canvas.convertToBlob({ type })).arrayBuffer());
}

const letters = (text: string) => [...new TextEncoder().encode(text)];

/** An EXIF segment as a phone writes it: its second entry says that the picture lies on its side. */
const exif = [
  ...[0xff, 0xe1, 0, 58, ...letters('Exif\0\0II*\0'), 8, 0, 0, 0, 2, 0],
  ...[0x0f, 0x01, 2, 0, 12, 0, 0, 0, 38, 0, 0, 0],
  ...[0x12, 0x01, 3, 0, 1, 0, 0, 0, 6, 0, 0, 0],
  ...[0, 0, 0, 0, ...letters('Lenas phone\0')],
];

/** Puts bytes into a file, after those with which every file of its type begins. */
const insert = (file: Uint8Array, at: number, added: number[]) =>
  Uint8Array.of(...file.subarray(0, at), ...added, ...file.subarray(at));

async function choose(...files: File[]) {
  giveFiles(...files);
  return readPictures(await choosePictures(), settings);
}

async function look({ base64, type }: ChosenPicture) {
  const bytes = toBytes(base64);
  const { width, height } = await createImageBitmap(new Blob([bytes], { type }));
  // Latin-1 turns each byte into one character, so plain letters can be searched for in binary
  // data.
  return { type, width, height, text: new TextDecoder('latin1').decode(bytes) };
}

test('chosen pictures come upright, no larger than asked for, and without the name of their camera', async () => {
  const lying = insert(await paint(80, 40, 'image/jpeg'), 2, exif);
  const large = insert(await paint(800, 400, 'image/jpeg'), 2, exif);
  const comment = [0, 0, 0, 11, ...letters('tEXtLenas phone'), 0, 0, 0, 0];
  // The first 33 bytes are the signature of 8 and the IHDR chunk of 25, which has to stay in
  // front.
  const drawing = insert(await paint(60, 60, 'image/png'), 33, comment);
  const { pictures, refused } = await choose(
    new File([lying], 'a.jpg', { type: 'image/jpeg' }),
    new File([large], 'b.jpg', { type: 'image/jpeg' }),
    new File([drawing], 'c.png', { type: 'image/png' }),
    new File([await paint(60, 300, 'image/webp')], 'd.webp', { type: 'image/webp' }),
  );
  expect(refused).toBe(0);
  const seen = await Promise.all(pictures.map(look));
  // The second picture is 400 by 800 once upright, so its factor is min(1, 200 / 400, 100 / 800) =
  // 0.125, which gives 50 by 100. The last has the factor 100 / 300 and becomes a JPEG, since its
  // type is neither PNG nor GIF.
  expect(seen).toMatchObject([
    { type: 'image/jpeg', width: 40, height: 80 },
    { type: 'image/jpeg', width: 50, height: 100 },
    { type: 'image/png', width: 60, height: 60 },
    { type: 'image/jpeg', width: 20, height: 100 },
  ]);
  for (const { text } of seen) expect(text).not.toContain('Lena');
  // A picture that is small enough isn't compressed a second time.
  const pixels = new TextDecoder('latin1').decode(lying.subarray(2 + exif.length));
  // Only the end is compared, since the EXIF segment of 60 bytes at the front gives way to one of
  // 36 with just the orientation.
  expect(seen[0]?.text.endsWith(pixels.slice(-100))).toBe(true);
});

test('files that are no pictures are only counted, and a broken one among them', async () => {
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
  // The SVG is refused by its type, and 40 bytes of a PNG end before any pixels. The whole picture
  // comes last, which shows that the loop goes on after failures.
  const { pictures, refused } = await choose(
    new File(['Buy seals'], 'note.txt', { type: 'text/plain' }),
    new File([svg], 'plan.svg', { type: 'image/svg+xml' }),
    new File([(await paint(60, 60, 'image/png')).subarray(0, 40)], 'half.png', { type: 'image/png' }),
    new File([await paint(60, 60, 'image/png')], 'whole.png', { type: 'image/png' }),
  );
  expect(pictures.map(({ name }) => name)).toEqual(['whole.png']);
  expect(refused).toBe(3);
});
