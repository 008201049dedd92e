import { expect, test } from 'vitest';
import { getDeviceInfo } from '~/device/deviceInfo';
import { getBundleName, getPlatform } from '~/device/launch';
import { type Connected, watchNetwork } from '~/device/network';
import * as secureStorage from '~/device/secureStorage';
import * as storage from '~/device/storage';
import { ask, BundleManager, DataManager, SyncManager, SyncType } from '~/platform';
import { BundleName } from '~/schema';
import { startDevice } from '~tests/device';

const failureOf = (call: Promise<unknown>) => call.then(() => 'it succeeded', JSON.parse);

test('stored values survive a restart, and secrets are encrypted on the disk', async () => {
  const device = await startDevice({ platform: 'windows', records: { Comment: [{ CommentId: 'C' }] } });
  const { uniqueId } = getDeviceInfo();
  await storage.setItem('language', 'DE');
  await secureStorage.setItem('key', 'open sesame');
  await DataManager.setGlobalContextData('timer', { orderId: '1' });

  await device.restart();
  expect(await storage.getItem('language')).toBe('DE');
  expect(await secureStorage.getItem('key')).toBe('open sesame');
  expect(await DataManager.getGlobalContextData('timer')).toEqual({ orderId: '1' });
  expect(await DataManager.queryBusinessObject('Comment', null, 'C')).toEqual({ CommentId: 'C' });
  expect([getPlatform(), getDeviceInfo().uniqueId]).toEqual(['windows', uniqueId]);

  const stored = [...device.disk.databases.values()].flatMap(database =>
    database
      .all(`SELECT name FROM sqlite_master WHERE name = 'value'`)
      .flatMap(() => database.all('SELECT * FROM value')),
  );
  expect(stored.flat()).toContain('DE');
  expect(stored.flat().join()).not.toMatch(/open sesame|eyJ[\w-]+\.[\w-]+\./);

  await storage.removeItem('language');
  await secureStorage.removeItem('key');
  await DataManager.deleteGlobalContextData('timer');
  expect([await storage.getItem('language'), await secureStorage.getItem('key')]).toEqual([null, null]);
  expect(await DataManager.getGlobalContextData('timer')).toBeUndefined();
});

test('the start-up bundle fetches the app; a newer version is installed with the next start', async () => {
  const device = await startDevice({ bundlename: null });
  expect(getBundleName()).toBeNull();
  expect(await BundleManager.listMainMenuBundles()).toEqual([]);
  expect(await failureOf(BundleManager.callBundle(BundleName.Lumenfold))).toMatchObject({ ErrorCode: 250 });

  await SyncManager.startSync(SyncType.DownloadBundlesOnly);
  const [app] = await BundleManager.listMainMenuBundles();
  await BundleManager.startMainMenuBundle(app?.applicationId ?? '', app?.bundlename ?? '');
  expect(device.starts).toEqual([BundleName.Lumenfold]);
  await device.restart(BundleName.Lumenfold);
  const first = await BundleManager.getBundleVersion();

  device.cloud.bundles = device.cloud.bundles.map(bundle => ({ ...bundle, version: '99.0.0' }));
  await SyncManager.startSync(SyncType.DownloadBundlesOnly);
  expect(await BundleManager.getBundleUpdateNotification()).toBe(true);
  expect([await BundleManager.getBundleVersion(), await BundleManager.getBundleUpdateVersion()]).toEqual([
    first,
    '99.0.0',
  ]);
  await device.restart();
  expect(await BundleManager.getBundleUpdateNotification()).toBe(false);
  expect(await BundleManager.getBundleVersion()).toBe('99.0.0');
});

test('an app that follows the start-up bundle has its newest version, and a restart leads back to it', async () => {
  const device = await startDevice({ bundlename: null });
  await SyncManager.startSync(SyncType.DownloadBundlesOnly);
  device.cloud.bundles = device.cloud.bundles.map(bundle => ({ ...bundle, version: '99.0.0' }));
  await SyncManager.startSync(SyncType.DownloadBundlesOnly);
  device.followStartUp(BundleName.Lumenfold);
  expect(await BundleManager.getBundleVersion()).toBe('99.0.0');
  expect(await BundleManager.getBundleUpdateNotification()).toBe(false);
  await BundleManager.restartCurrentBundle();
  expect(device.starts).toEqual([BundleName.Lumenfold]);
});

test('files are fetched once and then read on the device', async () => {
  const key = { containername: 'Default', path: 'USER/', filename: 'ada.png' };
  const device = await startDevice({
    cloud: { blobs: [{ ...key, base64Data: 'QURB', mimeType: 'image/png' }] },
  });
  expect(await DataManager.getBlob(key, true)).toBeUndefined();
  expect(await SyncManager.downloadBlob({ ...key, filename: 'bob.png' })).toBeUndefined();
  expect(await SyncManager.downloadBlob(key)).toMatchObject({
    base64Data: null,
    dataPath: expect.stringContaining('ada.png'),
  });
  device.goOffline();
  expect(await DataManager.getBlob(key, true)).toMatchObject({ base64Data: 'QURB', mimeType: 'image/png' });
  await DataManager.deleteBlob(key);
  expect(await DataManager.getBlob(key, true)).toBeUndefined();
});

test('calls that need the network wait until its state is known', async () => {
  const device = await startDevice({ online: 'not yet known' });
  const told: Connected[] = [];
  const stop = watchNetwork(connected => told.push(connected));
  const sync = SyncManager.startSync(SyncType.FullSync);
  expect(told).toEqual([undefined]);

  device.goOnline();
  await sync;
  device.goOffline();
  expect(await SyncManager.isNetworkAvailable()).toBe(false);
  expect(await failureOf(SyncManager.startSync(SyncType.FullSync))).toMatchObject({ ErrorCode: 455 });
  stop();
  device.goOnline();
  expect(told).toEqual([undefined, true, false]);
});

test('calls that the app never makes are refused', async () => {
  await startDevice();
  expect(await failureOf(ask('SyncManager', 'cancelSync'))).toEqual({
    ErrorCode: 0,
    ErrorMessage: 'The host refuses SyncManager.cancelSync.',
  });
});
