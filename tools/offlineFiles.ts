import { createHash } from 'node:crypto';
import { build, type Plugin } from 'vite';

/**
 * Files that the device doesn't fetch by itself: licences, pictures for notes in a document, and those for East Asian fonts. Of
 * the last ones, the service worker keeps what a document has needed.
 */
const leftOut = /licen[cs]e|\/web\/images\/|\/cmaps\//i;

/** The hash by which a browser recognises the content of a file. */
export const integrityOf = (content: string | Uint8Array) =>
  `sha256-${createHash('sha256').update(content).digest('base64')}`;

/**
 * Builds the service worker `host/device/browser/offline.ts` as `/offline.js`, with a list of the app's files. `collect`
 * notes the packages in it.
 */
export const offlineFiles = (collect: Plugin): Plugin => ({
  name: 'offline-files',
  configureServer({ middlewares }) {
    middlewares.use('/offline.js', (_, response, next) => {
      response.setHeader('Content-Type', 'text/javascript');
      buildWorker('undefined').then(code => response.end(code), next);
    });
  },
  generateBundle: {
    // Earlier plugins still change the files.
    order: 'post',
    async handler(_, bundle) {
      const files = Object.values(bundle)
        .filter(({ fileName }) => !leftOut.test(fileName))
        .map(output => {
          const integrity = integrityOf(output.type === 'chunk' ? output.code : output.source);
          return { url: `/${output.fileName}`, revision: integrity, integrity };
        });
      const source = await buildWorker(JSON.stringify(files), [collect]);
      this.emitFile({ type: 'asset', fileName: 'offline.js', source });
    },
  },
});

async function buildWorker(files: string, plugins: Plugin[] = []): Promise<string> {
  const built = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    plugins,
    define: { FILES: files, 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      lib: { entry: 'host/device/browser/offline.ts', formats: ['iife'], name: 'offline' },
    },
  });
  const [result] = [built].flat();
  if (!result || !('output' in result)) throw new Error('The service worker could not be built.');
  return result.output[0].code;
}
