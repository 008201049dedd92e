import { SyncType } from '~/platform';
import { Pool } from '~/schema';
import type { ChangeMarks, CloudAnswer, CloudPaths } from '../protocol';
import { createBlobs } from './blobs';
import { bodyOf, type Connection } from './connection';
import { isSound } from './damage';
import { nobodyLoggedIn, sessionEnded } from './failure';
import { createFiles } from './files';
import { createPools, type Pools } from './pools';
import { createQueue, share } from './queue';
import type { Sql } from './sql';

/** How many records a device downloads at a time. */
const pageSizes = { first: 1000, smallest: 50 };

/** How many milliseconds after an answer the app has sent its next request, if there is one. */
const PAUSE = 300;

/** The records and files that the device holds for one user. */
export type Holdings = ReturnType<typeof openHoldings>;

export function openHoldings(sql: Sql) {
  const blobs = createBlobs(sql);
  let pools: Pools | undefined;
  const holdings = {
    /** Created when they are first used, since the start-up bundle seldom needs them. */
    get pools() {
      pools ??= createPools(sql);
      return pools;
    },
    blobs,
    files: createFiles(blobs),
    /** Reads the whole database, so ask this only after a failure. */
    isSound: () => isSound(sql),
    /** Removes everything but unsent records. */
    removeDownloads() {
      holdings.pools.reset(Object.values(Pool));
      blobs.clear();
      wipe(sql);
    },
  };
  return holdings;
}

/** Rewrites the database's file. Until then deleted data can still be read in the file or its journal. */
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
 * A user's account from the login to the logout. Answers that the cloud gives after the logout are dropped, and the
 * next login downloads them again.
 */
export function createAccount({ user, holdings, connection, downloadBundles }: Parts) {
  // Downloads and uploads take turns: a page that was requested before an upload would hold the old versions.
  const transfer = createQueue();

  let pageSize = pageSizes.first;

  async function downloadPage(pictures: boolean, known: ChangeMarks) {
    const { pools } = holdings;
    const sent = pictures ? pools.sentPictures() : {};
    const asked = { since: { ...pools.marks(), ...known }, limit: pageSize, pictures, sent };
    const answer = await account.ask('changes', asked, connection.patience()).catch(failure => {
      // The connection may be too slow for so many records. The next sync requests fewer, so that it gets further.
      pageSize = Math.max(pageSizes.smallest, pageSize / 5);
      throw failure;
    });
    const page = bodyOf(answer);
    pools.follow(page, pictures);
    return page.more;
  }

  async function download(pictures: boolean, known: ChangeMarks = {}) {
    while (await transfer(() => downloadPage(pictures, known))) if (pictures) await letOthersPass();
  }

  const bringRecords = share(() => download(false));
  const bringPictures = share((known: ChangeMarks) => download(true, known));

  let answers = 0;

  /** The app often has several requests, one after the other. On a slow line a picture between them would take seconds. */
  async function letOthersPass() {
    let before: number;
    do {
      before = answers;
      await transfer(() => undefined);
      if (answers > before) await new Promise(resolve => setTimeout(resolve, PAUSE));
    } while (answers > before);
  }

  const account = {
    user,
    /** Undefined after the logout. Another login of the same user replaces it. */
    session: undefined as string | undefined,
    holdings,
    transfer,

    /**
     * The host only downloads; the app itself uploads records. Several syncs can run at a time. Orders only wait for those of
     * another, never for pictures. Bundles wait for nothing: the sync of the start-up bundle may still be under way when the app
     * begins its own.
     */
    async sync(type: SyncType): Promise<void> {
      // The pictures of an order that is taken away during a sync go with a later one. So the app can note them before that, if the
      // order is in work.
      const { WorkOrderSchedulingAssignment = 0 } = holdings.pools.marks();
      const isWhole = type === SyncType.FullSync || type === SyncType.DownloadOnly;
      if (isWhole || type === SyncType.DownloadBundlesOnly) await downloadBundles();
      if (isWhole || type === SyncType.DownloadBusinessObjectsOnly) await bringRecords();
      // The user can already work while these arrive.
      if (isWhole) await bringPictures({ WorkOrderSchedulingAssignment });
    },

    /** `take` also gets an answer that comes after the logout. */
    async ask<Path extends keyof CloudPaths>(
      path: Path,
      body: CloudPaths[Path]['asks'],
      seconds?: number,
      take?: (answer: CloudAnswer<CloudPaths[Path]['answers']>) => void,
    ) {
      if (!account.session) throw nobodyLoggedIn();
      const answer = await connection.ask(path, body, account.session, seconds);
      answers++;
      take?.(answer);
      if (!account.session) throw sessionEnded();
      return answer;
    },
  };
  return account;
}
