import { createBlobs } from './blobs';
import type { Bundles } from './bundles';
import { bodyOf, type Connection } from './connection';
import type { Disk } from './disk';
import { createFiles } from './files';
import { createPools, type Pools } from './pools';
import { createQueue } from './queue';
import type { Secrets } from './secrets';
import { createSync } from './sync';
import type { Values } from './values';

const pageSize = 1000;

/** What the device keeps for one user. */
type Account = Awaited<ReturnType<typeof openAccount>>;

async function openAccount(disk: Disk, database: string, connection: Connection, bundles: Bundles) {
  const sql = await disk.open(database);
  const blobs = createBlobs(sql);
  let pools: Pools | undefined;
  // Downloads and uploads take turns: a page on its way during an upload would tell of the time before it.
  const transfer = createQueue();

  const patience = () => Math.min(connection.timeouts.read, connection.timeouts.sync);

  async function downloadBundles() {
    const answer = await connection.ask('bundles', null, undefined, patience());
    bundles.download(bodyOf(answer).bundles);
  }

  async function downloadPage() {
    const asked = { since: account.pools.marks(), limit: pageSize };
    const page = bodyOf(await connection.ask('changes', asked, account.session, patience()));
    account.pools.follow(page);
    return page.more;
  }

  const account = {
    session: undefined as string | undefined,
    /** Their tables are laid when they are first used, which without a login they seldom are. */
    get pools() {
      pools ??= createPools(sql);
      return pools;
    },
    blobs,
    files: createFiles(blobs),
    transfer,
    sync: createSync({
      bundles: downloadBundles,
      async records() {
        while (await transfer(downloadPage));
      },
    }),
  };
  return account;
}

interface AccountParts {
  disk: Disk;
  connection: Connection;
  bundles: Bundles;
  /** The name of each user's database. */
  databases: Values;
  sessions: Secrets;
}

export type Accounts = Awaited<ReturnType<typeof createAccounts>>;

/** Keeps the users of a device apart. Whose turn it is stays so until somebody else logs in. */
export async function createAccounts({ disk, connection, bundles, databases, sessions }: AccountParts) {
  const accounts = new Map<string, Promise<Account>>();

  function open(user: string): Promise<Account> {
    const database = databases.get(user) ?? `user-${crypto.randomUUID()}`;
    databases.set(user, database);
    const account = accounts.get(user) ?? openAccount(disk, database, connection, bundles);
    accounts.set(user, account);
    // Without room on the disk it fails. The next login tries again.
    account.catch(() => accounts.delete(user));
    return account;
  }

  async function enter({ user, token }: { user: string; token?: string }) {
    const account = await open(user);
    account.session = token;
    return account;
  }

  const kept = await sessions.get('last');
  let current = await enter(kept ? JSON.parse(kept) : { user: '' });

  return {
    current: () => current,
    async logIn(session: { user: string; token: string }) {
      const account = await enter(session);
      await sessions.set('last', JSON.stringify(session));
      current = account;
    },
  };
}
