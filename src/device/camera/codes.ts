import { BarcodeDetector, type DetectedBarcode, prepareZXingModule } from 'barcode-detector/ponyfill';
import wasmUrl from 'zxing-wasm/reader/zxing_reader.wasm?url';

// Without this the library would fetch the file from a foreign server.
prepareZXingModule({ overrides: { locateFile: () => wasmUrl } });

/**
 * These are all formats of labels that the library knows, but Code 39 only in its plain form. Other formats use the same bars
 * with another meaning, so that "AB/C12" would be read as "AB#12".
 */
const detector = new BarcodeDetector({
  formats: [
    'matrix_codes',
    'retail_codes',
    'codabar',
    'code_39_standard',
    'code_93',
    'code_128',
    'itf',
    'telepen',
  ],
});

/**
 * Starts to read codes. The answered function reads the text of the first code in a picture, without blanks and line ends around
 * it. It takes all pictures in which the same code is searched, since some codes must be seen in two of them.
 */
export function startReading() {
  const seen = new Set<string>();
  /** A slanted label in PDF417 can be read as nonsense, but that is another one in each picture. */
  function isSure({ format, rawValue }: DetectedBarcode) {
    const isSeen = seen.has(rawValue);
    seen.add(rawValue);
    return isSeen || format !== 'pdf417';
  }
  return async (image: HTMLVideoElement | HTMLCanvasElement): Promise<string | undefined> =>
    (await detector.detect(image)).find(code => isWhole(code) && isSure(code))?.rawValue.trim();
}

/** The formats as which a part of a code can be read, since their codes are short or have no check digit. */
const partial = ['itf', 'upc_e', 'ean_8', 'codabar'];

/**
 * Whether a result is a whole code, and not a part of a longer one. The library reads along the rows or columns of the picture. If a
 * code is slanted, some of them enter or leave it at its upper or lower edge. What they read between two digits can look like a whole
 * code: the first digits of a code in ITF, half of an EAN-13 code like UPC-E, and the middle of a UPC-A code like EAN-8.
 *
 * The rows that leave a code between the same two digits only cover a narrow strip: as much as the width of that place, times the
 * slant. This place takes less than an eighth of the length that was read. So if the rows cover more than an eighth of the length
 * times the slant, they have read the whole code.
 */
function isWhole({ format, boundingBox: { width, height }, cornerPoints }: DetectedBarcode): boolean {
  if (!partial.includes(format)) return true;
  const axis = width > height ? 'x' : 'y';
  const [start, end, lastEnd, lastStart] = cornerPoints;
  const shift = Math.max(Math.abs(start[axis] - lastStart[axis]), Math.abs(end[axis] - lastEnd[axis]));
  const covered = Math.min(width, height);
  // The corners are whole pixels, so the code can be shifted by one more.
  const slant = (shift + 1) / covered;
  const widestPlace = Math.max(width, height) / 8;
  return covered > widestPlace * slant;
}
