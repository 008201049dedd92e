import { networkInterfaces } from 'node:os';
import { createServer } from 'vite';
import { expect, it, onTestFinished } from 'vitest';
import { listenForPhones } from './listenForPhones.mjs';

/**
 * Without ::1 on this machine the server couldn't listen there, so the test is skipped.
 */
const hasIpv6 = Object.values(networkInterfaces()).some(list =>
  list?.some(({ address }) => address === '::1'),
);

it.runIf(hasIpv6)('phones reach a server at ::1 by 127.0.0.1, also after its restart', async () => {
  const server = await createServer({
    configFile: false,
    logLevel: 'warn',
    optimizeDeps: { noDiscovery: true },
    plugins: [listenForPhones],
    server: { host: '::1', port: 0 },
  });
  onTestFinished(() => server.close());
  await server.listen();
  const [address = ''] = server.resolvedUrls?.local ?? [];
  // A refused connection becomes a text instead of an error, so polling goes on until the second
  // listener is ready.
  const answer = () => fetch(address.replace('[::1]', '127.0.0.1')).then(({ status }) => status, String);
  await expect.poll(answer).toBe(200);
  await server.restart();
  expect(server.resolvedUrls?.local).toEqual([address]);
  await expect.poll(answer).toBe(200);
});
