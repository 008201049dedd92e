/*
 * Checks who may reach the debug server, over both a WebSocket and plain HTTP. A fresh server
 * starts before each test and stops after it, with a rule that accepts just the origin of the app.
 * Rows of the tables differ from a good request in one respect, such as the origin, the host or
 * the path, so a wrong result points at that check.
 */
import { request } from 'node:http';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { startDebugServer } from './debugServer.mjs';

const APP = 'http://localhost:5173';

let server: Awaited<ReturnType<typeof startDebugServer>>;
beforeEach(async () => {
  server = await startDebugServer((origin: string) => origin === APP);
});
afterEach(() => server.stop());

it.each([
  ['the app', {}, true],
  ['another page', { origin: 'https://example.com' }, false],
  ['no page', { origin: undefined }, false],
  ['another name of this machine', { headers: { host: 'example.com' } }, false],
  ['a page without the token', { path: '/store' }, false],
])('lets %s connect: %s', async (_, { path = server.path, ...options }: Record<string, unknown>, isLetIn) => {
  // A row's options are spread after `origin: APP` and so replace it. With `origin: undefined`, no
  // Origin header is sent.
  const socket = new WebSocket(`${server.address}${path}?deviceName=x`, { origin: APP, ...options });
  const isOpen = await new Promise(resolve => {
    socket.on('open', () => resolve(true)).on('error', () => resolve(false));
  });
  expect(isOpen).toBe(isLetIn);
});

it.each([
  [200, {}],
  [404, { path: '/' }],
  [404, { headers: { host: 'example.com' } }],
  [404, { headers: { origin: 'https://example.com' } }],
])('answers %i to a request for the states with %o', async (status, options) => {
  const answer = await new Promise(resolve => {
    request(server.page, options, ({ statusCode }) => resolve(statusCode)).end();
  });
  expect(answer).toBe(status);
});
