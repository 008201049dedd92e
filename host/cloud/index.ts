import { BundleName, EPERMISSION_LEVEL, type PoolName, schema } from '~/schema';
import { version } from '../../package.json';
import type {
  BlobAddress,
  BlobContent,
  BundleOffer,
  CloudAnswer,
  CloudLine,
  CloudPaths,
  CloudRequest,
  IntegrationRequest,
  IntegrationResult,
} from '../protocol';
import { accessOf, isPermitted } from './access';
import { type Answer, type Answers, type Caller, Refusal } from './answer';
import { answers as commonAnswers, openToAll } from './answers';
import { type CatalogItem, createCatalog } from './catalog';
import { createChanges } from './changes';
import { isOfPastOrder } from './histories';
import { createLogin } from './login';
import { createSplitStart } from './orders';
import { createRecords, type RecordStore, type Records } from './records';
import { createSessions } from './sessions';
import { createUploads } from './uploads';

export { Refusal } from './answer';
export type { CatalogItem } from './catalog';
export type { Records } from './records';

export interface CloudOptions {
  /** The first records of the back end. A device gets those that concern its user, so an order needs an assignment. */
  records?: Records;
  /** Further answers to integration calls. They can replace those that every cloud gives. */
  answers?: Answers;
  /** The users' passwords, by e-mail address. Each user also needs a `User` record. */
  users?: Record<string, string>;
  blobs?: (BlobAddress & BlobContent)[];
  /** The items of the external catalogue. */
  catalog?: CatalogItem[];
  now?: () => number;
  /** With the same secret, sessions stay valid after a restart of the cloud. */
  sessionSecret?: string;
}

/** The back end, with switches for tests. */
export interface Cloud {
  /** Answers a device. */
  line: CloudLine;
  /** The sign-in service, which answers a browser. */
  signIn: (request: Request) => Promise<Response>;
  /** The external catalogue, which answers a browser. */
  catalog: (request: Request) => Promise<Response>;
  records: RecordStore;
  /** The integration calls received, without passwords. */
  requests: (IntegrationRequest & { user: string })[];
  bundles: BundleOffer[];
  /** While this is set, requests fail, and answers on their way are lost. */
  offline: boolean;
  /** Each request waits for this before it reaches the cloud. So a test can let a later request overtake it. */
  delayRequest?: (request: CloudRequest) => unknown;
  /** Each answer waits for this on its way back to the device. The parameter is the request that it answers. */
  delay?: (request: CloudRequest) => unknown;
  /**
   * Refuses integration calls or uploaded records. The key is the integration's name or the record's key. The value is
   * the status with which an integration is refused.
   */
  refuse: Record<string, number>;
  /** Answers 401 to every session opened so far. */
  endSessions: () => void;
}

export function createCloud(options: CloudOptions = {}): Cloud {
  const { users = {}, blobs = [], now = Date.now } = options;
  const records = createRecords(options.records ?? {}, now);
  const changes = createChanges(records, now);
  const sessions = createSessions(options.sessionSecret);
  const catalog = createCatalog(options.catalog ?? [], records);
  const login = createLogin(users, records, sessions, catalog.entry);
  const answers = new Map<string, Answer>(
    Object.entries({
      ...commonAnswers,
      ...login.answers,
      ...catalog.answers,
      'create-update-bo': createUploads(records, changes, key => Object.hasOwn(cloud.refuse, key), now),
      'start-split-wosa': createSplitStart(now),
      ...options.answers,
    }),
  );

  const cloud: Cloud = {
    line: async request => {
      await cloud.delayRequest?.(request);
      checkConnection();
      const answer = await respond(request);
      await cloud.delay?.(request);
      checkConnection();
      return answer;
    },
    signIn: async request => {
      checkConnection();
      return login.respond(request);
    },
    catalog: async request => {
      checkConnection();
      return catalog.respond(request);
    },
    records,
    requests: [],
    bundles: [{ applicationId: 'field-service', bundlename: BundleName.Lumenfold, version }],
    offline: false,
    refuse: {},
    endSessions: sessions.endAll,
  };
  return cloud;

  function checkConnection() {
    if (cloud.offline) throw new Error('There is no connection.');
  }

  async function respond({ path, session, device, body, origin }: CloudRequest): Promise<CloudAnswer> {
    const user = await sessions.userOf(session);
    if (path === 'bundles') return { status: 200, body: { bundles: cloud.bundles } };
    const sees = viewOf(user);
    if (path === 'integrations') {
      const results: IntegrationResult[] = [];
      const { calls } = body as Asked<'integrations'>;
      for (const call of calls) results.push(await integrate(call, { user, device, sees, session, origin }));
      return { status: 200, body: { results } };
    }
    if (!session || !user) return { status: 401, message: 'Please log in.' };
    if (path === 'logout') {
      await sessions.end(session);
      return { status: 200, body: null };
    }
    if (path === 'changes') return { status: 200, body: changes.page(user, body as Asked<'changes'>) };
    const { containername, filename, path: folder } = body as Asked<'blob'>;
    const blob = findBlob(sees, containername, filename, folder);
    return blob ? { status: 200, body: blob } : { status: 404, message: 'There is no such file.' };
  }

  async function integrate(
    { name, payload }: IntegrationRequest,
    { user, device, sees, session, origin }: Sender,
  ): Promise<IntegrationResult> {
    cloud.requests.push({ name, payload: withoutPassword(payload), user });
    if (!user && !openToAll.includes(name)) return { status: 401, message: 'Please log in.' };
    const answer = answers.get(name);
    const refused = cloud.refuse[name];
    if (!answer || refused) return { status: refused ?? 404, message: `The server refuses ${name}.` };

    const result: IntegrationResult = { status: 200 };
    const caller: Caller = {
      user,
      device,
      origin,
      records,
      sees,
      may: (permission, level = EPERMISSION_LEVEL.WRITE) => isPermitted(user, permission, level, records),
      blob: (container, filename, folder) => findBlob(sees, container, filename, folder),
      signIn: async user => {
        result.session = { user, token: await sessions.open(user, session) };
      },
    };
    try {
      result.data = await answer(payload as never, caller);
      return result;
    } catch (failure) {
      const { status, data } = failure instanceof Refusal ? failure : { status: 500, data: undefined };
      return { status, message: (failure as Error).message, data };
    }
  }

  /**
   * Tells which records the user may see. It is worked out once per request, so that one call of a request can't take
   * away what the next one needs.
   */
  function viewOf(user: string): Caller['sees'] {
    let concerns: ReturnType<typeof accessOf> | undefined;
    return (pool, key) => {
      const record = records.byKey(pool).get(key);
      concerns ??= accessOf(user, records);
      return !!record && concerns(pool, key, record);
    };
  }

  /** A container named like a pool holds the documents that the pool's records describe. */
  function findBlob(sees: Caller['sees'], container: string, filename: string, folder?: string) {
    const pool = container as PoolName;
    const isOpen = !Object.hasOwn(schema, container) || sees(pool, filename);
    if (!isOpen && !isOfPastOrder(records, pool, filename)) return undefined;
    return blobs.find(
      blob =>
        blob.containername === container &&
        blob.filename === filename &&
        (folder === undefined || trimmed(blob.path) === trimmed(folder)),
    );
  }
}

type Sender = Pick<CloudRequest, 'session' | 'origin'> & Pick<Caller, 'user' | 'device' | 'sees'>;

type Asked<Path extends keyof CloudPaths> = CloudPaths[Path]['asks'];

function withoutPassword(payload: unknown) {
  if (typeof payload !== 'object' || !payload || !('password' in payload)) return payload;
  const { password, ...rest } = payload;
  return rest;
}

/** Callers write folders with or without a slash at either end. */
const trimmed = (folder: string) => folder.replace(/^\/+|\/+$/g, '');
