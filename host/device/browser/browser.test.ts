import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium as playwright } from 'playwright-core';
import { createServer } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createCloud } from '~host/cloud';
import { cloudServer } from '~host/cloud/server';
import { chromium } from '../../../tools/chromium.mjs';

const ADA = 'ada@example.com';
const cloud = createCloud({
  records: {
    User: [{ Email: ADA, Settings: { IsUserActive: true } }],
    Asset: Array.from({ length: 20000 }, (_, i) => ({
      AssetId: `A${i}`,
      Title: `Pump ${i}`,
      Type: 'ASSET',
      SerialNumber: `${i * 7}`,
      ExternalId: `${i}`,
      Description: 'x'.repeat(600),
    })),
  },
  users: { [ADA]: 'secret' },
});

/** A page that has a host but no app. */
const bare = `<!doctype html><body><script type="module">
  import { startHost } from '/host/device/browser/page.ts';
  await startHost();
</script>`;

let close = async () => {};
let open: () => Promise<import('playwright-core').Page>;

beforeAll(async () => {
  const server = await createServer({
    plugins: [{ ...cloudServer(cloud), enforce: 'pre' }],
    server: { port: 4173, hmr: false },
    optimizeDeps: { noDiscovery: true },
    logLevel: 'error',
  });
  await server.listen();
  const profile = await mkdtemp(join(tmpdir(), 'device-'));
  const context = await playwright.launchPersistentContext(profile, { executablePath: chromium() });
  await context.route('**/bare', route => route.fulfill({ contentType: 'text/html', body: bare }));
  open = async () => {
    const page = await context.newPage();
    page.on('console', m => console.log(m.text()));
    page.on('pageerror', m => console.log(m));
    await page.goto(`${server.resolvedUrls?.local[0]}bare`);
    return page;
  };
  close = async () => {
    await context.close();
    await rm(profile, { recursive: true });
    await server.close();
  };
}, 60_000);
afterAll(() => close());

test('x', async () => {
  const page = await open();
  await page.waitForFunction(() => globalThis.hostBridge, undefined, { timeout: 10000 });
  const r = await page.evaluate(async () => {
    const ask = (manager: string, method: string, parameters?: any) =>
      new Promise<any>((y, n) =>
        globalThis.hostBridge!.call({ version: 2, manager, method, parameters }, y, n),
      );
    const out: any = {};
    let t = performance.now();
    const lap = (n: string) => {
      out[n] = performance.now() - t;
      t = performance.now();
    };
    await ask('SyncManager', 'callIntegrationWithAppname', {
      integrationCallDatas: JSON.stringify([
        { integrationInName: 'login-user', payload: { email: 'ada@example.com', password: 'secret' } },
      ]),
      syncNewAssignments: true,
      syncOptions: null,
    });
    lap('login+sync');
    for (let i = 0; i < 100; i++)
      await ask('DataManager', 'insertOrUpdateBusinessObject', {
        poolname: 'Comment',
        applicationname: null,
        key: `${i}`,
        record: { CommentId: `${i}`, Text: 'x'.repeat(500) },
      });
    lap('100 writes');
    const m = await ask('DataManager', 'queryBusinessObjects', { poolname: 'Comment' });
    lap('read');
    out.n = m.size;
    const a = await ask('DataManager', 'queryBusinessObjects', { poolname: 'Asset', limit: '0,10' });
    lap('read');
    out.n = a.size;
    return out;
  });
  console.log(r);
}, 600000);
