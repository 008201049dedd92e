/*
 * Checks how the answers of the cloud become data or errors. `readResponse` is tried on bare
 * results; the other tests start the app with a cloud whose answers they choose, and send calls
 * through `Integration`. There a call can fail in two ways: refused with a status, or delivered as
 * a success with an error inside, which `change` has to find.
 */
import { afterEach, expect, it } from 'vitest';
import { Refusal } from '~host/cloud';
import { startApp } from '~tests/app';
import { Integration, isRefusal, readResponse } from './integration';

let app: Awaited<ReturnType<typeof startApp>>;
// The tests of `readResponse` start no app, so there may be nothing to stop.
afterEach(() => app?.stop());

it.each([
  [{ hasError: true, errorMessage: 'No line' }, 'No line'],
  [{ hasError: true, errorMessage: 'Not sent: {"password":"hush"}' }, 'Not sent: {"password":"***"}'],
  [{ hasError: true, errorMessage: '' }, 'ErrorIntegrationCall'],
  [{ responseObject: { status: 400, message: 'Too late', data: { message: 'no' } } }, 'Too late'],
  [{ responseObject: { status: 400, data: { message: 'Too late' } } }, 'Too late'],
  [{ responseObject: { status: 300 } }, 'ErrorResponse'],
  [{}, 'ErrorIntegrationCall'],
])('finds the reason of a failed call in %j', (result, message) => {
  // The defaults describe a call without a host error, so `{}` fails only for its missing
  // `responseObject`.
  const integrationCallResult = { hasError: false, errorMessage: '', ...result };
  expect(() => readResponse({ integrationCallResult })).toThrow(message);
});

it('answers the data without credentials and as a list if its entries are numbered, or an empty record', async () => {
  const providers = [{ ClientId: 'app', ClientSecret: 'hush' }];
  const answers = {
    'read-comments': () => undefined,
    'read-global-setting-mobile': () => ({ providers }),
    'read-order-histories-basic': () => ({ 0: 'old', 2: 'new' }),
  };
  app = await startApp({ cloud: { answers } });
  // No data becomes an empty record, so callers can read fields without a check.
  expect(await Integration.call('read-comments', {})).toEqual({});
  expect(await Integration.call('read-global-setting-mobile', {})).toEqual({
    providers: [{ ClientId: 'app' }],
  });
  // The names 0 and 2 become a list of two, without a gap for 1.
  expect(await Integration.call('read-order-histories-basic', {})).toEqual(['old', 'new']);
});

it('takes `false` and errors for a lost answer to a change, and all others for a success', async () => {
  // Read anew at each call, so one running app serves all cases.
  let answer: unknown;
  app = await startApp({ cloud: { answers: { 'write-team-backlog-assignment': () => answer } } });
  const change = () => Integration.change('write-team-backlog-assignment', {});
  const errors = [
    [false, 'Something is wrong, try again later'],
    ['false', 'Something is wrong, try again later'],
    [{ error: 'Too late' }, 'Too late'],
    [{ error: { code: 7, message: 'Too late' } }, 'Too late'],
    [{ status: 409, message: 'Too late' }, 'Too late'],
    [{ hasError: true, errorMessage: 'Too late' }, 'Too late'],
    [{ Error: 'Too late' }, 'Too late'],
    [{ success: false, message: 'Too late' }, 'Too late'],
    [{ Success: 0, Message: 'Too late' }, 'Too late'],
    [{ status: 'fail', data: { Text: 'Too long' } }, 'Something is wrong, try again later'],
    [{ status: 'ERROR', message: 'Too late' }, 'Too late'],
    [{ status: false, id: 'N1' }, 'Something is wrong, try again later'],
    [{ errors: { Text: ['Too late'] } }, 'Too late'],
    [[{ success: true, message: 'Saved' }, { errors: [{ code: 7, message: 'Too late' }] }], 'Too late'],
  ] as const;
  for (const [error, message] of errors) {
    answer = error;
    // A change that passes gives undefined here, so the comparison below fails and names the case.
    const failure = await change().then(
      () => undefined,
      cause => cause,
    );
    // Such errors carry status 200, even if the answer itself says 409, so they don't count as a
    // refusal: the change may have been made.
    expect([failure?.message, isRefusal(failure)], JSON.stringify(error)).toEqual([message, false]);
  }
  // Empty errors and the texts 'false' and '0' report nothing wrong. In the list, a `Status` of
  // 400 or 'fail' beside an id mustn't be taken for an error of the call.
  for (const success of [
    undefined,
    null,
    '',
    'true',
    true,
    [],
    {},
    { status: 'OPEN', error: [] },
    { message: 'Saved' },
    { error: { code: '', message: null }, hasError: 'false' },
    { Success: true, Errors: [], error: { code: 0, fields: [] }, hasError: '0' },
    [
      { CommentId: 'N1', Status: 400 },
      { ObjectId: 'N2', Status: 'fail', Message: 'Pump failed' },
    ],
  ]) {
    answer = success;
    // No expectation is needed: a rejection fails the test.
    await change();
  }
});

it('logs out when the cloud no longer accepts the session, but not for other errors that contain 401', async () => {
  // The status has to decide, not the 401 in the message.
  const refuse = () => {
    throw new Refusal(400, 'Order 401 is closed');
  };
  app = await startApp({ cloud: { answers: { 'read-comments': refuse } } });
  const { loading, app: before } = app.store.getState();
  await expect(Integration.call('read-comments', {})).rejects.toMatchObject({ status: 400 });
  expect(loading.effects.app.logoutUser).toBe(false);
  expect(before.user.Email).toBe('ada@example.com');

  app.device.cloud.endSessions();
  await expect(Integration.call('read-comments', {})).rejects.toMatchObject({ status: 401 });
  // The sign-out is started without waiting for it, so the call can reject before the user is
  // gone.
  await expect.poll(() => app.store.getState().app.user).toEqual({});
});
