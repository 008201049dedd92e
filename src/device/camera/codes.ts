import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill';
import wasmUrl from 'zxing-wasm/reader/zxing_reader.wasm?url';

// Without this the library would fetch the file from a foreign server.
prepareZXingModule({ overrides: { locateFile: () => wasmUrl } });

const detector = new BarcodeDetector();

/** Reads the text of the first code in a picture. */
export const readCode = async (image: HTMLVideoElement): Promise<string | undefined> =>
  (await detector.detect(image))[0]?.rawValue;
