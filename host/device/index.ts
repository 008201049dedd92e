import type { DeviceInfo, HostCall, LaunchProperties } from '~/platform';
import type { CloudLine } from '../protocol';
import { createAccounts } from './accounts';
import { createAnswers } from './answers';
import type { Tell } from './bridge';
import { createBundles } from './bundles';
import { createConnection } from './connection';
import { isDamage } from './damage';
import type { Disk } from './disk';
import { diskFull, Failure, toFailureText } from './failure';
import { openKey } from './key';
import { protect } from './secrets';
import { openShared } from './shared';
import { openValues } from './values';

/** Everything that a device needs to run. */
export interface DeviceParts {
  disk: Disk;
  cloud: CloudLine;
  launch: Launch;
  /**
   * Looks for new files of the app, which then arrive in the background, and answers whether the newest are on the
   * device. The first ones are only fetched if the app `isUsed`.
   */
  fetchFiles: (isUsed: boolean) => Promise<boolean>;
  /** Restarts the app's script with this bundle; null is the start-up bundle. */
  start: (bundlename: string | null) => void;
  tell: Tell;
  /** Writes a line to the error log. */
  log: (line: string) => void;
}

export type Launch = Omit<LaunchProperties, 'device'> & {
  device: Partial<DeviceInfo> & Pick<DeviceInfo, 'name' | 'type'>;
};

/**
 * Calls that are repeated if SQLite breaks off during them. The app can't always tell a failed read from an empty answer: without
 * the remembered user it would ask for a login, which needs a connection.
 */
const onlyReads = /^(count|exists|get|has|is|list|query|read)/;

/** Starts the host. Each start of a bundle needs a new one, unless it follows the start-up bundle. */
export async function startDevice({ disk, cloud, fetchFiles, launch, start, tell, log }: DeviceParts) {
  const sql = await openShared(disk);
  const { key, valuesOf } = await openKey(disk, sql);
  const uniqueId = openValues(sql, 'setting').get('uniqueId') ?? '';
  const device = { uniqueId, hasNotch: false, version: '1.4.0', buildNumber: '', ...launch.device };

  // The browser may close the files while the device waits.
  const line: CloudLine = (request, ...rest) =>
    cloud({ ...request, device: device.uniqueId }, ...rest).finally(disk.reopen);
  const lookForFiles = (isUsed: boolean) => fetchFiles(isUsed).finally(disk.reopen);
  const connection = createConnection(line, connected => tell('onNetworkChange', connected));
  const bundles = createBundles(sql);
  // Each start shows the newest version, also a reload.
  bundles.installUpdates();
  const accounts = await createAccounts({
    disk,
    sql,
    sessions: protect(valuesOf('session'), key),
    uniqueId,
    connection,
    bundles,
    fetchFiles: lookForFiles,
  });
  const running = { platform: launch.platform, bundlename: launch.bundlename };
  const answers = createAnswers({
    accounts,
    bundles,
    connection,
    running,
    start,
    log,
    globals: openValues(sql, 'global'),
    credentials: valuesOf('global'),
    storage: openValues(sql, 'storage'),
    secrets: protect(valuesOf('secret'), key),
  });
  const methods = new Map(
    Object.entries(answers).flatMap(([manager, methods]) =>
      Object.entries(methods).map(([method, answer]) => [`${manager}.${method}`, answer]),
    ),
  ) as Map<string, (given: unknown) => unknown>;

  return {
    launch: { ...launch, device } satisfies LaunchProperties,
    setConnected: connection.setConnected,
    /** Goes on with this bundle, as if the host had been started with it. */
    followStartUp(bundlename: string) {
      running.bundlename = bundlename;
      bundles.installUpdates();
    },
    /** Answers a call of the app, or rejects with the text of a failure. */
    async answer({ manager, method, parameters }: HostCall): Promise<unknown> {
      try {
        const asked = methods.get(`${manager}.${method}`);
        if (!asked) throw new Error(`The host refuses ${manager}.${method}.`);
        const ask = async () => {
          // Mostly the files are open, and nothing may delay the answer. Others who have waited may have crashed SQLite again.
          for (let opening = disk.reopen(); opening; opening = disk.reopen()) await opening;
          return asked(parameters);
        };
        return await ask().catch(failure => {
          if (failure instanceof WebAssembly.RuntimeError && onlyReads.test(method)) return ask();
          throw failure;
        });
      } catch (error) {
        if (isDamage(error)) accounts.noteDamage();
        const isRoomMissing = !(error instanceof Failure) && (await disk.isFull());
        throw toFailureText(isRoomMissing ? diskFull() : error);
      }
    },
  };
}
