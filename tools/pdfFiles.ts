import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const folders = ['cmaps', 'standard_fonts', 'wasm', 'web/images'];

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
    for (const folder of folders)
      for (const name of readdirSync(join(source, folder)))
        this.emitFile({
          type: 'asset',
          fileName: `pdfjs-${version}/${folder}/${name}`,
          source: readFileSync(join(source, folder, name)),
        });
  },
});
