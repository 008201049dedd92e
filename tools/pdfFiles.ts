import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

/**
 * Adds files to the built app that the PDF view loads for some documents: fonts that a document doesn't contain, and
 * decoders for scanned pages. The address contains their version, so that the browser doesn't use older files from its
 * cache.
 */
export const pdfFiles = (): Plugin => ({
  name: 'pdf-files',
  apply: 'build',
  generateBundle() {
    const source = join(process.cwd(), 'node_modules/pdfjs-dist');
    const { version } = JSON.parse(readFileSync(join(source, 'package.json'), 'utf8'));
    const emit = (fileName: string, source: string | Uint8Array) =>
      this.emitFile({ type: 'asset', fileName: `pdfjs-${version}/${fileName}`, source });
    const copy = (folder: string) =>
      readdirSync(join(source, folder)).map(name => {
        emit(`${folder}/${name}`, readFileSync(join(source, folder, name)));
        return `${folder}/${name}`;
      });

    copy('cmaps');
    copy('web/images');
    // Those that a document may need in a cellar are fetched ahead.
    emit('ahead.json', JSON.stringify([...copy('standard_fonts'), ...copy('wasm')]));
  },
});
