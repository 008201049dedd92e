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

/** Reads the text of the first code in a picture, without blanks and line ends around it. */
export const readCode = async (image: HTMLVideoElement | HTMLCanvasElement): Promise<string | undefined> =>
  (await detector.detect(image)).find(isWhole)?.rawValue.trim();

/**
 * The library reads along the rows or columns of the picture. If a code is slanted, some of them leave it at its edge, between
 * two digits. What they have read until then can look like a whole code: the first digits of a code in ITF, or half of an EAN-13
 * code, which then looks like UPC-E. But the rows that leave the code between the same two digits only cover a narrow strip. It
 * gets wider the more the code is slanted, so a result only counts if its rows cover more than that.
 */
function isWhole({ format, boundingBox: { width, height }, cornerPoints }: DetectedBarcode): boolean {
  if (format !== 'itf' && format !== 'upc_e') return true;
  const axis = width > height ? 'x' : 'y';
  const [start, end, lastEnd, lastStart] = cornerPoints;
  const shift = Math.max(Math.abs(start[axis] - lastStart[axis]), Math.abs(end[axis] - lastEnd[axis]));
  const covered = Math.min(width, height);
  // The corners are whole pixels, so the code can be shifted by one more.
  const slant = (shift + 1) / covered;
  return covered / Math.max(width, height) > slant / 8;
}
