/*
 * Writes credentials through the host's variables and reads them back, partly across a restart of
 * the app. It covers which logins count as remembered, that no credential lies there in plain
 * text, and how failures of the device come out.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { startApp } from '~tests/app';
import { GlobalContext } from './globalContext';
import { getUserContext, type IdentityProviderAuth, writeCredential } from './storedLogin';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const tokens = (id_token: string) => ({ id_token }) as IdentityProviderAuth;

// Without an address nothing counts as remembered, so the password alone in the last row gives
// `isRemember: false`.
it.each([
  [{}, { isRemember: false, isSSO: false }],
  [
    { email: 'ada@example.com', password: 'hush' },
    { isRemember: true, isSSO: false },
  ],
  [
    { email: 'ada@example.com', identityProviderAuth: tokens('') },
    { isRemember: true, isSSO: false },
  ],
  [
    { email: 'ada@example.com', identityProviderAuth: tokens('hush') },
    { isRemember: true, isSSO: true },
  ],
  [{ password: 'hush' }, { isRemember: false, isSSO: false }],
])('remembers %j after a restart, and stores credentials encrypted', async (login, found) => {
  app = await startApp();
  const { email, password, identityProviderAuth } = login as Partial<
    Awaited<ReturnType<typeof getUserContext>>
  >;
  // Written directly and not with `rememberLogin`, since that needs a complete login and these
  // rows leave parts out.
  if (email) await GlobalContext.write('email', email);
  const written = await Promise.all([
    password && writeCredential('password', password),
    identityProviderAuth && writeCredential('identityProviderAuth', identityProviderAuth),
  ]);
  await app.restart();
  // Skipped writes leave undefined in the list, so only an explicit false means a failure.
  expect(written).not.toContain(false);
  expect(await getUserContext()).toMatchObject({ ...login, ...found });
  // `GlobalContext.read` answers the variables as the host holds them, without decrypting.
  expect(
    JSON.stringify([await GlobalContext.read('password'), await GlobalContext.read('identityProviderAuth')]),
  ).not.toContain('hush');
});

it('still knows the password after a moment in which the device could not read the key', async () => {
  app = await startApp();
  await writeCredential('password', 'hush');
  // Only the first decryption fails. A failed read must not delete or replace the stored
  // credential or its key, or the second read would find nothing.
  vi.spyOn(crypto.subtle, 'decrypt').mockRejectedValueOnce(new Error('Not now.'));
  expect((await getUserContext()).password).toBeUndefined();
  expect((await getUserContext()).password).toBe('hush');
});

it('reads variables as they were written, and reports failures', async () => {
  app = await startApp();
  const timer = { orderId: '1', timestamp: 5 };
  expect(await GlobalContext.write('timer', timer)).toBe(true);
  expect(await GlobalContext.read('timer')).toEqual(timer);
  expect(await GlobalContext.clear('timer')).toBe(true);
  expect(await GlobalContext.read('timer')).toBeUndefined();

  app.device.broken.add('setGlobalContextData').add('getGlobalContextData');
  expect(await GlobalContext.write('timer', timer)).toBe(false);
  // A failed read looks like a missing variable here. Only `readOrThrow` tells them apart, which
  // `rememberLogin` needs before it compares addresses.
  expect(await GlobalContext.read('timer')).toBeUndefined();
  await expect(GlobalContext.readOrThrow('timer')).rejects.toContain('broken');
});
