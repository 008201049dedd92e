import { afterEach, expect, it } from 'vitest';
import type { RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { startApp } from '~tests/app';
import { selectUserEventType } from '../types/userEventType';
import { selectUser, selectUserAvatar, selectUsers } from './users';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const person = (name: string, organization: string, more = {}): RecordOf<'User'> & { Email: string } => ({
  Email: `${name.toLowerCase()}@example.com`,
  FirstName: name,
  LastName: 'C++ (Lovelace)',
  MainOrganizationId: organization,
  IsMobileUser: true,
  ...more,
});
const ada = person('Ada', 'north', { Organizations: ['south'] });

it('finds colleagues by organisation, by assignment and by name', async () => {
  app = await startApp({
    user: ada,
    records: {
      User: [
        person('Ben', 'north'),
        person('Cleo', 'far', { Organizations: ['south'] }),
        person('Dan', 'far'),
        person('Eve', 'north', { IsMobileUser: false }),
      ],
    },
  });
  await app.store.dispatch.users.getUsers();
  const state: RootState = {
    ...app.store.getState(),
    workOrderSchedulingAssignment: {
      selectedId: '',
      byId: { 1: { UserId: 'ada@example.com', AdditionalUserIds: ['dan@example.com'] } },
    },
  };
  const names = (...given: Parameters<typeof selectUsers> extends [unknown, ...infer Rest] ? Rest : never) =>
    selectUsers(state, ...given).map(({ FirstName }) => FirstName);

  expect(names('', '', 'ORGANIZATION')).toEqual(['Ben', 'Cleo']);
  expect(names('', '', 'ORGANIZATION', true)).toEqual(['Ada', 'Ben', 'Cleo']);
  expect(names('1', '', 'WOSA_CONTEXT')).toEqual(['Dan']);
  expect(names('gone', '', 'WOSA_CONTEXT')).toEqual([]);
  expect(names('', '', 'WOSA_CONTEXT')).toEqual(['Ada', 'Ben', 'Cleo', 'Dan']);
  // Nobody is listed twice.
  expect(names('', '', '', true)).toEqual(['Ada', 'Ben', 'Cleo', 'Dan']);

  expect(names('', 'cleo c++ (')).toEqual(['Cleo']);
  expect(names('', 'DAN@')).toEqual(['Dan']);
  expect(names('', '.*')).toEqual([]);
});

it("doesn't wait for the pictures of the users", async () => {
  const picture = (Email: string) => ({
    containername: 'Default',
    filename: 'image.png',
    path: `USER/${Email}/profile_picture`,
    mimeType: 'image/png',
    base64Data: 'iVBORw0=',
  });
  const Settings = { HasImage: true };
  app = await startApp({
    user: ada,
    records: { User: [person('Ben', 'north', { Settings }), person('Cleo', 'north', { Settings })] },
    cloud: { blobs: [picture('ben@example.com')] },
  });
  const { dispatch, getState } = app.store;
  let deliver = () => {};
  app.device.cloud.delay = () => new Promise<void>(resolve => (deliver = resolve));
  await dispatch.users.getUsers();
  expect(selectUser(getState(), 'ben@example.com').FirstName).toBe('Ben');
  expect(selectUserAvatar(getState(), 'ben@example.com')).toBeUndefined();

  app.device.cloud.delay = undefined;
  deliver();
  await expect.poll(() => selectUserAvatar(getState(), 'ben@example.com')?.base64Data).toBe('iVBORw0=');
  expect(selectUserAvatar(getState(), 'cleo@example.com')).toBeUndefined();
});

it('loads calendar events with their types', async () => {
  app = await startApp({
    records: {
      UserEvent: [{ UserEventId: '1', UserEventTypeId: 'holiday' }, { UserEventId: '2' }],
      UserEventType: [{ UserEventTypeId: 'holiday', Color: 'green' }, { UserEventTypeId: 'shift' }],
    },
  });
  const { dispatch, getState } = app.store;
  await dispatch.userEvent.getUserEvents();
  expect(Object.keys(getState().userEvent)).toEqual(['1', '2']);
  expect(selectUserEventType(getState(), 'holiday').Color).toBe('green');
  expect(selectUserEventType(getState(), 'shift')).toEqual({});
});
