import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const folders = ['cmaps', 'standard_fonts', 'wasm', 'web/images'];

/**
 * Puts beside the built app what its PDF view fetches for single documents: fonts that they only name, and decoders for
 * scanned pages. The version in the address keeps the files of an older one from being taken for these.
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
