/**
 * Takes out of a picture what its camera has written into it, such as the place and the device. Its pixels stay as they
 * are, and so does its orientation. Answers undefined for a picture that has to be written anew for this.
 */
export function withoutMetadata(bytes: Uint8Array<ArrayBuffer>): Blob | undefined {
  const starts = (...head: number[]) => head.every((byte, index) => bytes[index] === byte);
  if (starts(0xff, 0xd8)) return toBlob('image/jpeg', cleanJpeg(bytes));
  if (starts(0x89, 0x50, 0x4e, 0x47)) return toBlob('image/png', cleanPng(bytes));
  if (starts(0x47, 0x49, 0x46)) return toBlob('image/gif', [bytes]);
  return undefined;
}

type Parts = Uint8Array<ArrayBuffer>[];

const toBlob = (type: string, parts?: Parts) => parts && new Blob(parts, { type });

const readText = (bytes: Uint8Array, start: number, length: number) =>
  String.fromCharCode(...bytes.subarray(start, start + length));

/** A JPEG file consists of segments. Each starts with 0xFF and its kind, and most of them tell their length. */
function cleanJpeg(bytes: Uint8Array<ArrayBuffer>): Parts | undefined {
  const view = new DataView(bytes.buffer);
  const kept: Parts = [];
  let orientation = 1;
  for (let start = 2; start + 4 <= bytes.length; ) {
    if (bytes[start] !== 0xff) return undefined;
    const kind = bytes[start + 1] ?? 0;
    // Some cameras append further pictures after the end of the first one.
    if (kind === 0xd9) break;
    let end = start + 2 + view.getUint16(start + 2);
    if (kind === 0xda) end = findNextSegment(bytes, end);
    if (kind === 0xe1 && readText(bytes, start + 4, 4) === 'Exif')
      orientation = readOrientation(new DataView(bytes.buffer, start + 10, end - start - 10)) ?? orientation;
    if (isNeeded(kind, readText(bytes, start + 4, 3))) kept.push(bytes.subarray(start, end));
    start = end;
  }
  const [start, end] = [Uint8Array.of(0xff, 0xd8), Uint8Array.of(0xff, 0xd9)];
  return orientation === 1 ? [start, ...kept, end] : [start, writeOrientation(orientation), ...kept, end];
}

/** Of the parts that programs may add, only these change how the picture looks: JFIF, colour profile and colour space. */
function isNeeded(kind: number, name: string) {
  const isAdded = (kind >= 0xe0 && kind <= 0xef) || kind === 0xfe;
  return !isAdded || kind === 0xe0 || kind === 0xee || (kind === 0xe2 && name === 'ICC');
}

/** Finds the end of the compressed pixels. Among them 0xFF is always followed by 0 or a restart mark. */
function findNextSegment(bytes: Uint8Array, start: number) {
  for (let at = start; at < bytes.length; at++) {
    const next = bytes[at + 1] ?? 0;
    if (bytes[at] === 0xff && next !== 0 && next !== 0xff && (next < 0xd0 || next > 0xd7)) return at;
  }
  return bytes.length;
}

const ORIENTATION = 0x0112;

function readOrientation(exif: DataView): number | undefined {
  try {
    const isLittle = exif.getUint16(0) === 0x4949;
    const list = exif.getUint32(4, isLittle);
    const count = exif.getUint16(list, isLittle);
    for (let entry = list + 2; entry < list + 2 + 12 * count; entry += 12)
      if (exif.getUint16(entry, isLittle) === ORIENTATION) return exif.getUint16(entry + 8, isLittle);
  } catch {
    // The data is damaged. Browsers then show the picture as it is, too.
  }
  return undefined;
}

/** A segment with nothing but the orientation. */
const writeOrientation = (orientation: number) =>
  Uint8Array.of(
    ...[0xff, 0xe1, 0, 34, 0x45, 0x78, 0x69, 0x66, 0, 0],
    ...[0x4d, 0x4d, 0, 42, 0, 0, 0, 8, 0, 1],
    ...[ORIENTATION >> 8, ORIENTATION & 255, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0],
    ...[0, 0, 0, 0],
  );

const textChunks = ['tEXt', 'zTXt', 'iTXt', 'tIME'];

/** A PNG file consists of chunks with their length, name, content and checksum. */
function cleanPng(bytes: Uint8Array<ArrayBuffer>): Parts | undefined {
  const view = new DataView(bytes.buffer);
  const kept: Parts = [bytes.subarray(0, 8)];
  for (let start = 8; start + 12 <= bytes.length; ) {
    const end = start + 12 + view.getUint32(start);
    const name = readText(bytes, start + 4, 4);
    if (name === 'eXIf') return undefined;
    if (!textChunks.includes(name)) kept.push(bytes.subarray(start, end));
    if (name === 'IEND') break;
    start = end;
  }
  return kept;
}
