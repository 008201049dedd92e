import {
  DataManager,
  type DeviceInfo,
  type HostCall,
  IntegrationCallDataBuilder,
  type LaunchProperties,
  SyncManager,
  startSession,
} from '~/platform';
import { BundleName, type PoolName, type RecordOf, schema } from '~/schema';
import { type Cloud, type CloudOptions, createCloud, type Records } from '~host/cloud';
import { startDevice as startHost } from '~host/device';
import { createBridge } from '~host/device/bridge';
import { createMemoryDisk } from '~host/device/disk';
import { toFailureText } from '~host/device/failure';

export interface DeviceOptions {
  platform?: LaunchProperties['platform'];
  /** The user who is logged in: an e-mail address or a whole record. Null if nobody is. */
  user?: string | (RecordOf<'User'> & { Email: string }) | null;
  /** The records on the device. */
  records?: Records;
  /** The cloud's records and answers. The next sync downloads the records. Or the cloud of another device. */
  cloud?: CloudOptions | Cloud;
  online?: boolean | 'not yet known';
  device?: Partial<DeviceInfo>;
  /** The running bundle, or null for the start-up bundle. */
  bundlename?: string | null;
}

export type TestDevice = Awaited<ReturnType<typeof startDevice>>;

/** The password of the user that a test starts with. */
export const PASSWORD = 'correct horse';

/** The role of all users in the cloud, unless a test brings roles of its own. */
const anything = { RoleAssignmentId: 'anything', Type: 'MOBILE', IsAdmin: true };

function startCloud(people: RecordOf<'User'>[], { records = {}, users, ...options }: CloudOptions): Cloud {
  const User = [...people, ...(records.User ?? [])].map(user => ({ Roles: [anything], ...user }));
  return createCloud({
    ...options,
    records: { ...records, User, RoleAssignment: records.RoleAssignment ?? [anything] },
    users: { ...Object.fromEntries(User.map(({ Email = '' }) => [Email, PASSWORD])), ...users },
  });
}

/** Starts a device with a cloud, and connects the app to it. */
export async function startDevice(options: DeviceOptions = {}) {
  const { user = 'ada@example.com', records = {}, online = true } = options;
  const given = typeof user === 'string' ? { Email: user } : user;
  const person = given && { ...given, Settings: { IsUserActive: true, ...given.Settings } };
  const people = person ? [person] : [];
  const cloud =
    options.cloud && 'line' in options.cloud ? options.cloud : startCloud(people, options.cloud ?? {});
  const disk = createMemoryDisk();
  const errors: string[] = [];
  const starts: (string | null)[] = [];
  const broken = new Set<string>();
  let writesLeft = Number.POSITIVE_INFINITY;
  let writes = 0;
  let failing = 0;
  let isLate = false;

  async function start(bundlename = BundleName.Lumenfold as string | null) {
    // The calls of the last run are never answered.
    startSession();
    const { platform = 'android', device } = options;
    const host = await startHost({
      disk,
      tell: (event, data) => tell(event, data),
      cloud: (...request) => cloud.line(...request),
      fetchFiles: async () => true,
      launch: { platform, bundlename, device: { name: 'Test device', type: 'Handset', ...device } },
      start: next => void starts.push(next),
      log: line => void errors.push(line),
    });
    // As on a real device, only plain data can pass the bridge.
    const answer = async (call: HostCall) => {
      if (broken.has(call.method)) throw toFailureText(`${call.method} is broken.`);
      if (writesLeft < 1) throw toFailureText('The app was killed.');
      if (/^(insert|set|delete)/.test(call.method)) {
        writesLeft--;
        if (++writes === failing) {
          if (isLate) await host.answer(structuredClone(call));
          throw toFailureText('The disk is full.');
        }
      }
      return host.answer(structuredClone(call));
    };
    const { bridge, tell } = createBridge(host.launch, answer);
    globalThis.hostBridge = bridge;
    return { ...host, tell };
  }

  let host = await start();
  /** Two devices can share the cloud, and each has a connection of its own. */
  let isConnected: boolean | undefined;
  function connect(next: boolean) {
    isConnected = next;
    host.setConnected(next);
  }
  if (person) {
    host.setConnected(true);
    const login = new IntegrationCallDataBuilder('login-user');
    await SyncManager.callIntegration(login.setPayload({ email: person.Email, password: PASSWORD }).build());
    cloud.requests.length = 0;
    host = await start(options.bundlename);
  }
  if (online !== 'not yet known') connect(online);

  for (const [pool, held] of Object.entries({ ...records, User: [...people, ...(records.User ?? [])] })) {
    for (const record of held as Record<string, unknown>[]) {
      const key = String(record[schema[pool as PoolName].key]);
      await DataManager.insertOrUpdateBusinessObject(pool as PoolName, null, key, record);
    }
  }

  return {
    /** The cloud, with its records and with switches for refusals, delays and a missing connection. */
    cloud,
    /** The integration calls that the cloud has received. */
    requests: cloud.requests,
    disk,
    /** The device's error log. */
    errors,
    /** The bundles that the app has started or restarted. */
    starts,
    /** Methods of the host that fail: `broken.add('insertOrUpdateBusinessObject')`. */
    broken,
    goOnline: () => connect(true),
    goOffline: () => connect(false),
    tell: host.tell,
    /** Lets the app follow the start-up bundle with the same host. */
    followStartUp: (bundlename: string) => host.followStartUp(bundlename),
    /** After this number of writes all calls fail until the restart, as if the app had been killed. */
    killAfter(writes: number) {
      writesLeft = writes;
    },
    isAlive: () => writesLeft > 0,
    /** The write with this number fails, counted from now on. All others work. A late failure comes when the value is stored. */
    failAt(write: number, late = false) {
      failing = writes + write;
      isLate = late;
    },
    /** How many writes the app has asked for so far. */
    countWrites: () => writes,
    /** Kills the app and starts it again. The records on the device are kept. */
    async restart(bundlename = globalThis.hostBridge?.launch.bundlename) {
      writesLeft = Number.POSITIVE_INFINITY;
      host = await start(bundlename);
      if (isConnected !== undefined) connect(isConnected);
    },
    stop() {
      disk.close();
      globalThis.hostBridge = undefined;
    },
  };
}
