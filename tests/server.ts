import { existsSync } from 'node:fs';
import { type Connect, preview } from 'vite';
import { type CloudOptions, createCloud } from '~host/cloud';
import { cloudServer } from '~host/cloud/server';
import { demo } from '~host/demo';

/** The folder of the built app: `dist`, or the one in the environment variable BUILD. */
export const BUILD = process.env.BUILD ?? 'dist';

/** Serves the built app with its own cloud, by default the demo's. */
export async function startServer(options: CloudOptions = demo, folder = BUILD) {
  const cloud = createCloud(options);
  /** Answers in place of the server and the cloud, as a gateway on the way can do. */
  const gateway: { answer?: Connect.NextHandleFunction } = {};
  const server = await preview({
    configFile: false,
    logLevel: 'warn',
    plugins: [
      {
        name: 'gateway',
        configurePreviewServer({ middlewares }) {
          middlewares.use((...given) => (gateway.answer ? gateway.answer(...given) : given[2]()));
        },
      },
      {
        name: 'vanished files',
        configurePreviewServer({ middlewares }) {
          middlewares.use((_, response, next) => {
            // A test can replace or remove the files while a browser still loads them. Then the answer breaks off.
            response.on('pipe', file => file.on('error', () => response.destroy()));
            next();
          });
        },
      },
      {
        name: 'unchanging files',
        configurePreviewServer({ middlewares }) {
          middlewares.use('/assets', ({ url }, response, next) => {
            // In place of a missing file the server sends the page.
            if (existsSync(`${folder}/assets${url}`))
              response.setHeader('Cache-Control', 'max-age=31536000, immutable');
            next();
          });
        },
      },
      cloudServer(cloud),
    ],
    build: { outDir: folder },
    preview: { port: 0 },
  });
  return { cloud, gateway, url: server.resolvedUrls?.local[0] ?? '', stop: () => server.close() };
}
