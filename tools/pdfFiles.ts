import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const source = join(process.cwd(), 'node_modules/pdfjs-dist');
const { version } = JSON.parse(readFileSync(join(source, 'package.json'), 'utf8'));
/** The address contains the version, so that the browser doesn't use older files from its cache. */
const target = `pdfjs-${version}`;

const list = (folder: string) => readdirSync(join(source, folder)).map(name => `${folder}/${name}`);

/**
 * Serves files that the PDF view loads for some documents: fonts that a document doesn't contain, and decoders for scanned
 * pages. They are also part of the built app.
 */
export const pdfFiles = (): Plugin => ({
  name: 'pdf-files',
  configureServer({ middlewares }) {
    middlewares.use((request, _, next) => {
      request.url = request.url?.replace(`/${target}/`, '/node_modules/pdfjs-dist/');
      next();
    });
  },
  generateBundle() {
    const emit = (name: string, source: string | Uint8Array) =>
      this.emitFile({ type: 'asset', fileName: `${target}/${name}`, source });
    for (const name of ['cmaps', 'web/images', 'standard_fonts', 'wasm'].flatMap(list))
      emit(name, readFileSync(join(source, name)));
  },
});
