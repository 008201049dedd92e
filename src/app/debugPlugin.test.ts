/*
 * Runs debugPlugin in a store of its own against a real debug server, and checks what arrives
 * there and how often it connects. `start` prepares the server, the environment, the socket class
 * and the app in the order in which the plugin needs them; `afterEach` undoes all of it.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import * as models from '~/app/models';
import { createStore } from '~/core/store';
import { startApp } from '~tests/app';
import { startDebugServer } from '../../tools/debugServer.mjs';
import { debugPlugin } from './debugPlugin';

const APP = 'http://localhost:5173';

let server: Awaited<ReturnType<typeof startDebugServer>>;
let app: Awaited<ReturnType<typeof startApp>>;

/** Starts the debug server and an app that is connected to it, on a device with an awkward name. */
async function start() {
  // The server gets a check that accepts the origin of APP and no other.
  server = await startDebugServer((origin: string) => origin === APP);
  // The plugin reads both variables when it is created, so they have to be set before
  // `debugPlugin()` is called.
  vi.stubEnv('VITE_DEBUG_ADDRESS', server.address);
  vi.stubEnv('VITE_DEBUG_PATH', server.path);
  vi.spyOn(console, 'log').mockReturnValue();
  const sockets: WebSocket[] = [];
  const sent: string[] = [];
  /** The browser's: it tells the server which page connects. */
  class PageSocket extends WebSocket {
    /**
     * Outside a browser, `ws` sends no origin by itself, and the server's check would have none to
     * compare.
     */
    constructor(address: string) {
      super(address, { origin: APP });
      sockets.push(this);
    }
    override send(text: string) {
      sent.push(text);
      super.send(text);
    }
  }
  vi.stubGlobal('WebSocket', PageSocket);
  // The blanks become underscores, while `&` and `#` would cut the query of the address short if
  // they were not encoded.
  app = await startApp({ device: { uniqueId: 'D1', name: 'Lab & shop #2' } });
  const { dispatch } = createStore(models, [debugPlugin()]);
  await expect.poll(() => sockets[0]?.readyState).toBe(WebSocket.OPEN);
  return { dispatch, sockets, sent };
}

afterEach(async () => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  await app.stop();
  await server.stop();
});

const readPage = async () => (await fetch(server.page)).json();

it('sends the last state after a burst of actions, also after a logout', async () => {
  const { dispatch, sent } = await start();
  // The 50 ms between two actions are less than the plugin's pause of 250 ms. So the timer starts
  // anew each time, and five actions lead to one message, with P5.
  const burst = async () => {
    for (let count = 1; count <= 5; count++) {
      dispatch.priority.setPriorities({ high: { PriorityId: `P${count}` } });
      await new Promise(resolve => setTimeout(resolve, 50));
    }
  };
  await burst();
  await expect.poll(readPage).toMatchObject({
    D1: { name: 'Lab_&_shop_#2', os: 'android', state: { priority: { high: { PriorityId: 'P5' } } } },
  });
  expect(sent).toHaveLength(1);
  // The plugin's own model ignores this reset, so address and socket remain and a second message
  // follows.
  dispatch.app.reset();
  await expect.poll(() => sent).toHaveLength(2);
});

it('connects only once, and sends no credentials', async () => {
  const { dispatch, sockets, sent } = await start();
  dispatch.app.setUser({ Email: 'ann@example.com', Password: 'secret' } as never);
  await expect.poll(() => sent).toHaveLength(1);
  expect(sent[0]).toContain('ann@example.com');
  expect(sent[0]).not.toContain('secret');
  await server.stop();
  await expect.poll(() => sockets[0]?.readyState).toBe(WebSocket.CLOSED);
  // The first action finds the closed socket and empties the address. The next two find neither a
  // socket nor an address, so nothing connects again.
  for (let count = 0; count < 3; count++) dispatch.appError.resetError();
  expect(sockets).toHaveLength(1);
});
