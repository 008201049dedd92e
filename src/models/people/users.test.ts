import { setTimeout } from 'node:timers/promises';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { getOrDownloadBlob } from '~/core/blobs';
import { logIn } from '~/core/login';
import type { RootState } from '~/core/store';
import { ESync } from '~/core/sync';
import type { BlobKey } from '~/platform';
import type { RecordOf } from '~/schema';
import { startApp } from '~tests/app';
import { PASSWORD } from '~tests/device';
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

const BEN = 'ben@example.com';
const CLEO = 'cleo@example.com';
const DAN = 'dan@example.com';
const keyOf = (email: string) => ({
  containername: 'Default',
  filename: 'image.png',
  path: `USER/${email}/profile_picture`,
});

/** Starts the app with three colleagues. Cleo's picture is missing in the cloud. `asked` lists whose were asked for. */
async function startWithPictures() {
  const Settings = { HasImage: true, IsUserActive: true };
  const User = ['Ben', 'Cleo', 'Dan'].map(name => person(name, 'north', { Settings }));
  const blobs = [BEN, DAN].map(email => ({ ...keyOf(email), mimeType: 'image/png', base64Data: 'iVBORw0=' }));
  app = await startApp({ user: ada, records: { User }, cloud: { records: { User }, blobs } });
  const asked: string[] = [];
  const { cloud } = app.device;
  cloud.delayRequest = ({ path, body }) => {
    if (path === 'blob') asked.push((body as BlobKey).path.split('/')[1] ?? '');
  };
  const { dispatch, getState } = app.store;
  const findPictured = () =>
    [BEN, CLEO, DAN].filter(email => selectUserAvatar(getState(), email)?.base64Data);
  return { cloud, dispatch, getState, asked, findPictured };
}

it("doesn't wait for the pictures of the users, and asks for each only once", async () => {
  const { cloud, dispatch, getState, asked, findPictured } = await startWithPictures();
  let deliver = () => {};
  cloud.delay = () => new Promise<void>(resolve => (deliver = resolve));
  await dispatch.users.getUsers();
  expect(selectUser(getState(), BEN).FirstName).toBe('Ben');
  expect(findPictured()).toEqual([]);
  // The next sync comes before the first picture.
  await dispatch.users.getUsers();

  cloud.delay = undefined;
  deliver();
  await expect.poll(findPictured).toEqual([BEN, DAN]);
  expect(asked).toEqual([BEN, CLEO, DAN]);
});

it('downloads one picture at a time, and if an answer gets lost, nobody waits for it for long', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const { cloud, dispatch, asked, findPictured } = await startWithPictures();
  cloud.delay = () => new Promise(() => {});
  await dispatch.users.getUsers();
  await expect.poll(() => asked).toEqual([BEN]);
  cloud.delay = undefined;
  // As when the user opens a file.
  expect(await getOrDownloadBlob(keyOf(DAN))).toBeDefined();
  expect([asked, findPictured()]).toEqual([[BEN, DAN], []]);
  await vi.advanceTimersByTimeAsync(90_000);
  await expect.poll(findPictured).toEqual([DAN]);

  await dispatch.app.logoutUser(false);
  await logIn({ email: CLEO, password: PASSWORD });
  await dispatch.users.getUsers();
  await expect.poll(findPictured).toEqual([BEN, DAN]);
});

it('asks a cloud that refuses files for few of them, and gets all others once only some are refused', async () => {
  // Otherwise chance could choose one that is still refused.
  const random = vi.spyOn(Math, 'random').mockReturnValue(0.5);
  onTestFinished(() => random.mockRestore());
  const Settings = { HasImage: true, IsUserActive: true };
  const User = Array.from({ length: 300 }, (_, index) => person(`User${index}`, 'north', { Settings }));
  const CheckList = Array.from({ length: 20 }, (_, index) => ({ CheckListId: `list-${index}` }));
  const blobs = [
    ...User.map(({ Email }) => keyOf(Email)),
    ...CheckList.map(({ CheckListId }) => ({ containername: 'CheckList', filename: CheckListId, path: '' })),
  ].map(key => ({ ...key, mimeType: '', base64Data: 'iVBORw0=' }));
  app = await startApp({ user: ada, records: { User, CheckList }, cloud: { blobs } });
  const { cloud } = app.device;
  const { line } = cloud;
  const { dispatch, getState } = app.store;
  let asked = 0;
  let isRefused = (_path: string) => true;
  cloud.line = async (request, ...rest) => {
    if (request.path !== 'blob') return line(request, ...rest);
    asked++;
    return isRefused((request.body as BlobKey).path) ? { status: 503 } : line(request, ...rest);
  };
  // A first login fills the store three times.
  for (let count = 0; count < 3; count++) await dispatch.app.syncAppData(ESync.FULL);
  await setTimeout(500);
  expect(asked).toBeLessThanOrEqual(10);

  isRefused = path => /user[0-4]@/.test(path);
  const countPictures = () => Object.keys(getState().users.avatars).length;
  await dispatch.app.syncAppData(ESync.FULL);
  await expect.poll(countPictures).toBe(295);
  isRefused = () => false;
  await dispatch.app.syncAppData(ESync.FULL);
  await expect.poll(countPictures).toBe(300);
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
