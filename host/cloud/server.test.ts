import { createServer } from 'vite';
import { expect, onTestFinished, test } from 'vitest';
import { createCloud } from '.';
import { cloudServer } from './server';

test('by a tunnel, the sign-in page has the origin that the browser has opened', async () => {
  const server = await createServer({
    configFile: false,
    logLevel: 'warn',
    optimizeDeps: { noDiscovery: true },
    plugins: [cloudServer(createCloud({}))],
    server: { port: 0 },
  });
  onTestFinished(() => server.close());
  await server.listen();
  const answer = await fetch(`${server.resolvedUrls?.local[0]}sign-in/openid-configuration`, {
    headers: { 'X-Forwarded-Proto': 'https,http', 'X-Forwarded-Host': 'app.example' },
  });
  expect(await answer.json()).toMatchObject({ issuer: 'https://app.example/sign-in' });
});
