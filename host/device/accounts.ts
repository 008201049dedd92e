import { SyncType } from '~/platform';
import type { DeviceParts } from '.';
import { type Account, createAccount, type Holdings, openHoldings, wipe } from './account';
import type { Bundles } from './bundles';
import { bodyOf, type Connection } from './connection';
import { passDamage } from './damage';
import type { Disk } from './disk';
import { nobodyLoggedIn, sessionEnded } from './failure';
import { createQueue } from './queue';
import type { Secrets } from './secrets';
import { label } from './shared';
import type { Sql } from './sql';
import { openValues } from './values';

interface Parts {
  disk: Disk;
  /** The database that all users share. */
  sql: Sql;
  sessions: Secrets;
  /** The id of the device. */
  uniqueId: string;
  connection: Connection;
  bundles: Bundles;
  fetchFiles: DeviceParts['fetchFiles'];
}

interface Session {
  user: string;
  token: string;
}

export type Accounts = Awaited<ReturnType<typeof createAccounts>>;

/**
 * Keeps the users of a device apart. A user stays logged in until a logout or another user's login, also over restarts.
 */
export async function createAccounts(parts: Parts) {
  const { disk, sql, sessions, uniqueId, connection, bundles, fetchFiles } = parts;
  /** The name of each user's database. */
  const databases = openValues(sql, 'account');
  /** The owners of damaged databases. Their files stay, since they may hold unsent work. */
  const damaged = openValues(sql, 'damaged');
  const globals = openValues(sql, 'global');
  /** Has an entry while downloads are being removed. */
  const removal = openValues(sql, 'removal');
  const opened = new Map<string, Promise<Holdings>>();
  let current: Account | undefined;
  const inTurn = createQueue();
  let newestLogin = 0;

  function open(user: string): Promise<Holdings> {
    const holdings = opened.get(user) ?? openSound(user);
    opened.set(user, holdings);
    // This fails when the disk is full. The next login tries again.
    holdings.catch(() => opened.delete(user));
    return holdings;
  }

  /** Opens a user's database. In place of a damaged one the user gets a new one, and the app tells about it. */
  async function openSound(user: string): Promise<Holdings> {
    const name = databases.get(user) ?? `user-${crypto.randomUUID()}`;
    databases.set(user, name);
    const old = await disk.open(name).catch(passDamage);
    if (old && !damaged.get(name)) {
      try {
        label(old, user, uniqueId);
        return openHoldings(old);
      } catch (error) {
        passDamage(error);
      }
    }
    const next = `user-${crypto.randomUUID()}`;
    const sql = await disk.open(next);
    const holdings = openHoldings(sql);
    try {
      if (old) holdings.pools.rescue(old);
    } catch (failure) {
      // Otherwise a full disk would get fuller with each attempt.
      disk.keepOnly(disk.names().filter(name => name !== next));
      throw failure;
    }
    damaged.set(name, user);
    globals.set(`damaged~${user}`, 'true');
    databases.set(user, next);
    label(sql, user, uniqueId);
    return holdings;
  }

  async function downloadBundles() {
    const [answer, areFilesHere] = await Promise.all([
      connection.ask('bundles', null, undefined, connection.patience()),
      fetchFiles(!!current),
    ]);
    const offers = bodyOf(answer).bundles;
    // A new version is only offered once its files are here. So the restart shows it.
    if (areFilesHere || !bundles.list().length) bundles.download(offers);
  }

  async function enter({ user, token }: Session) {
    const holdings = await open(user);
    const account =
      current?.holdings === holdings
        ? current
        : createAccount({ user, holdings, connection, downloadBundles });
    account.session = token;
    return account;
  }

  /**
   * Ends the session here, and in the cloud if that can be reached. What is being sent arrives before that, or the cloud would
   * refuse it. Another login of the same user continues the session in the cloud, so name the `next` user if there is one.
   */
  function leave(next?: string) {
    const left = current;
    const token = left?.session;
    if (left) left.session = undefined;
    current = undefined;
    connection.dropFiles();
    if (token && left?.user !== next) left?.transfer(() => endInCloud(token));
  }

  function endInCloud(token: string) {
    connection.ask('logout', null, token, 5).catch(() => undefined);
  }

  /**
   * Closes the account after the logins that are already being stored. A login that is still waiting for its answer
   * fails.
   */
  function close() {
    newestLogin++;
    return inTurn(() => {
      leave();
      sessions.remove('last');
      // If the device has a spare key, this is an earlier login, which would come back with the first key.
      openValues(sql, 'session').remove('last');
    });
  }

  const removeRest = () =>
    inTurn(async () => {
      const users = databases.keys();
      for (const user of users) (await open(user)).removeDownloads();
      const shared = disk.names().filter(name => name.startsWith('device'));
      disk.keepOnly([...shared, ...users.flatMap(user => databases.get(user) ?? []), ...damaged.keys()]);
      wipe(sql);
      removal.remove('begun');
    });
  // The app may have been closed during a removal. Logins wait for the rest of it; if it fails, the next start tries again.
  if (removal.get('begun')) removeRest().catch(() => undefined);

  const kept = await sessions.get('last');
  if (kept) current = await enter(JSON.parse(kept));

  return {
    current: () => current,
    async sync(type: SyncType): Promise<void> {
      if (current) return current.sync(type);
      // The start-up bundle downloads the app before anybody has logged in.
      if (type !== SyncType.DownloadBundlesOnly) throw nobodyLoggedIn();
      await downloadBundles();
    },

    /**
     * Begins a login. Answers a function that takes the session when it arrives, and fails if another login or a logout
     * has begun since.
     */
    beginLogin() {
      const login = ++newestLogin;
      return async (session: Session) => {
        if (login !== newestLogin) {
          // Another login of the same user continues the same session, so that one must not be ended.
          if (session.user !== current?.user) endInCloud(session.token);
          throw sessionEnded();
        }
        await inTurn(async () => {
          // Even if a removal has failed: the next start must not remove what this user downloads.
          removal.remove('begun');
          const account = await enter(session);
          await sessions.set('last', JSON.stringify(session));
          if (account !== current) leave(account.user);
          current = account;
        });
      };
    },

    close,

    /** Call this when a call has met damage. If it is in the user's database, the next start or login replaces that. */
    noteDamage() {
      try {
        const { user, holdings } = current ?? {};
        const name = user && databases.get(user);
        if (!name || damaged.get(name) || holdings?.isSound()) return;
        damaged.set(name, user);
        opened.delete(user);
      } catch {
        // The shared database is damaged itself. The next start replaces it.
      }
    },

    /** Removes the downloads of all users. Unsent records stay until their owners log in. */
    async removeDownloads() {
      await close();
      removal.set('begun', 'true');
      await removeRest();
    },
  };
}
