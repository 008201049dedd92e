import { preview } from 'vite';
import { type CloudOptions, createCloud } from '~host/cloud';
import { cloudServer } from '~host/cloud/server';
import { demo } from '~host/demo';

/**
 * Serves the built app with its own cloud, by default the demo's. The environment variable BUILD sets another folder
 * than `dist`.
 */
export async function startServer(options: CloudOptions = demo) {
  const cloud = createCloud(options);
  const server = await preview({
    configFile: false,
    logLevel: 'warn',
    plugins: [cloudServer(cloud)],
    build: { outDir: process.env.BUILD ?? 'dist' },
    preview: { port: 0 },
  });
  return { cloud, url: server.resolvedUrls?.local[0] ?? '', stop: () => server.close() };
}
