import type { Connect, Plugin } from 'vite';
import type { Cloud } from './index';

/**
 * Makes Vite's servers answer as a cloud: devices in a browser call it at /cloud, and its pages are below
 * /sign-in and /catalog. Without a given cloud this is the demo's, which restarts whenever its sources change.
 */
export function cloudServer(given?: Cloud): Plugin {
  function serve(middlewares: Connect.Server, open: () => Promise<Cloud>) {
    middlewares.use(
      '/cloud',
      handle(open, async (cloud, request) => {
        const { origin } = new URL(request.url);
        return Response.json(await cloud.line({ ...(await request.json()), origin }));
      }),
    );
    middlewares.use(
      '/sign-in',
      handle(open, (cloud, request) => cloud.signIn(request)),
    );
    middlewares.use(
      '/catalog',
      handle(open, (cloud, request) => cloud.catalog(request)),
    );
  }
  return {
    name: 'cloud',
    configureServer(server) {
      const demo = async () => (await server.ssrLoadModule('/host/demo/cloud.ts')).cloud as Cloud;
      serve(server.middlewares, given ? async () => given : demo);
    },
    configurePreviewServer({ middlewares }) {
      if (given) serve(middlewares, async () => given);
    },
  };
}

const handle =
  (
    open: () => Promise<Cloud>,
    answer: (cloud: Cloud, request: Request) => Promise<Response>,
  ): Connect.NextHandleFunction =>
  async (request, response) => {
    let cloud: Cloud | undefined;
    try {
      cloud = await open();
      const answered = await answer(cloud, await toRequest(request));
      response.writeHead(answered.status, Object.fromEntries(answered.headers));
      response.end(Buffer.from(await answered.arrayBuffer()));
    } catch (failure) {
      if (!cloud?.offline) console.error(failure);
      response.destroy(); // the device takes this as a missing connection
    }
  };

async function toRequest(request: Connect.IncomingMessage): Promise<Request> {
  const { method = 'GET', headers, originalUrl = '' } = request;
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part);
  return new Request(new URL(originalUrl, originOf(headers)), {
    method,
    headers: { Cookie: headers.cookie ?? '' },
    body: parts.length ? Buffer.concat(parts) : null,
  });
}

/** The origin that the browser has opened. Tunnels with HTTPS name it in headers of their own. */
function originOf(headers: Connect.IncomingMessage['headers']) {
  const first = (name: string) => headers[name]?.toString().split(',')[0];
  return `${first('x-forwarded-proto') ?? 'http'}://${first('x-forwarded-host') ?? headers.host}`;
}
