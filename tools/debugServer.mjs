import { randomBytes } from 'node:crypto';
import { createServer } from 'node:http';
import { WebSocketServer } from 'ws';

/**
 * Keeps the newest state of the store of each device that runs the app, and shows all of them as JSON under `page`.
 *
 * Websites in the developer's browser can reach this machine, too. So both addresses contain a random token, and only
 * pages from an origin for which `isOwn` answers true can connect.
 */
export async function startDebugServer(isOwn) {
  const devices = new Map();
  const root = `/${randomBytes(16).toString('hex')}`;
  const path = `${root}/store`;

  const server = createServer(({ headers, url }, response) => {
    if (headers.host !== host || headers.origin || url !== root) return response.writeHead(404).end();
    response.setHeader('Content-Type', 'application/json; charset=utf-8');
    response.end(JSON.stringify(Object.fromEntries(devices), null, 2));
  });
  const sockets = new WebSocketServer({
    server,
    path,
    verifyClient: ({ req, origin }) => req.headers.host === host && isOwn(origin),
  });
  sockets.on('connection', (socket, { url }) => {
    const { searchParams } = new URL(url, 'ws://host');
    const [name, os] = [searchParams.get('deviceName'), searchParams.get('deviceOS')];
    socket.on('error', ({ message }) => console.error(`The connection to ${name} failed: ${message}`));
    socket.on('message', text => {
      try {
        const { deviceId, data } = JSON.parse(text);
        devices.set(deviceId, { name, os, state: data });
      } catch {
        socket.close(1007);
      }
    });
  });

  await new Promise((resolve, reject) => {
    server.once('error', reject).listen(0, '127.0.0.1', resolve);
  });
  const host = `127.0.0.1:${server.address().port}`;
  return {
    /** Where the app connects, and the path there. */
    address: `ws://${host}`,
    path,
    /** Where the developer sees the states. */
    page: `http://${host}${root}`,
    async stop() {
      for (const socket of sockets.clients) socket.terminate();
      await new Promise(resolve => server.close(resolve));
    },
  };
}
