import { Pool } from '~/schema';
import type { CloudPaths } from '../protocol';
import { createBlobs } from './blobs';
import { bodyOf, type Connection } from './connection';
import { nobodyLoggedIn, sessionEnded } from './failure';
import { createFiles } from './files';
import { createPools, type Pools } from './pools';
import { createQueue } from './queue';
import type { Sql } from './sql';
import { createSync } from './sync';

const pageSize = 1000;

/** What the device keeps for one user. */
export type Holdings = ReturnType<typeof openHoldings>;

export function openHoldings(sql: Sql) {
  const blobs = createBlobs(sql);
  let pools: Pools | undefined;
  const holdings = {
    /** Their tables are laid when they are first used, which the start-up bundle seldom does. */
    get pools() {
      pools ??= createPools(sql);
      return pools;
    },
    blobs,
    files: createFiles(blobs),
    /** Leaves only what hasn't been sent yet. */
    removeDownloads() {
      holdings.pools.reset(Object.values(Pool));
      blobs.clear();
      wipe(sql);
    },
  };
  return holdings;
}

/** Writes the file anew: what was deleted from it can still be read until then, in it or in its journal. */
export function wipe(sql: Sql) {
  sql.run('VACUUM');
  sql.run('PRAGMA wal_checkpoint(TRUNCATE)');
}

interface Parts {
  user: string;
  holdings: Holdings;
  connection: Connection;
  downloadBundles: () => Promise<unknown>;
}

export type Account = ReturnType<typeof createAccount>;

/**
 * A user's turn on the device, from the login to the logout. What the cloud answers after the logout is dropped: the
 * next login asks for it again.
 */
export function createAccount({ user, holdings, connection, downloadBundles }: Parts) {
  // Downloads and uploads take turns: a page on its way during an upload would tell of the time before it.
  const transfer = createQueue();

  async function downloadPage() {
    const asked = { since: holdings.pools.marks(), limit: pageSize };
    const page = bodyOf(await account.ask('changes', asked, connection.patience()));
    holdings.pools.follow(page);
    return page.more;
  }

  const account = {
    user,
    /** None after the logout. A further login of the same user replaces it. */
    session: undefined as string | undefined,
    holdings,
    transfer,
    sync: createSync({
      bundles: downloadBundles,
      async records() {
        while (await transfer(downloadPage));
      },
    }),

    async ask<Path extends keyof CloudPaths>(path: Path, body: CloudPaths[Path]['asks'], seconds?: number) {
      if (!account.session) throw nobodyLoggedIn();
      const answer = await connection.ask(path, body, account.session, seconds);
      if (!account.session) throw sessionEnded();
      return answer;
    },
  };
  return account;
}
