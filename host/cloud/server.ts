import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Connect, Plugin } from 'vite';
import type { Cloud } from './index';

/**
 * Puts a cloud behind Vite's servers, where a browser's device finds it at /cloud: the given one, or the demo's,
 * which starts anew whenever its sources change.
 */
export function cloudServer(given?: Cloud): Plugin {
  return {
    name: 'cloud',
    configureServer(server) {
      const demo = async () => (await server.ssrLoadModule('/host/demo/cloud.ts')).cloud as Cloud;
      server.middlewares.use('/cloud', answer(given ? async () => given : demo));
    },
    configurePreviewServer({ middlewares }) {
      if (given)
        middlewares.use(
          '/cloud',
          answer(async () => given),
        );
    },
  };
}

const answer =
  (open: () => Promise<Cloud>): Connect.NextHandleFunction =>
  async (request: IncomingMessage, response: ServerResponse) => {
    let cloud: Cloud | undefined;
    try {
      cloud = await open();
      const parts: Buffer[] = [];
      for await (const part of request) parts.push(part);
      const answer = await cloud.line(JSON.parse(Buffer.concat(parts).toString()));
      response.setHeader('Content-Type', 'application/json').end(JSON.stringify(answer));
    } catch (failure) {
      if (!cloud?.offline) console.error(failure);
      response.destroy(); // to the device that is no connection
    }
  };
