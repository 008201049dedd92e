/*
 * Checks that a part and the correction of its stock are stored together, by taking seals on a
 * test device with its own cloud and reading back the stock and the number of confirmations. Each
 * case starts with a new cloud and device and 9 seals. One test follows the corrected stock up to
 * the download that replaces it, the other cuts the save off after ever more writes.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Api } from '~/core/api';
import { store } from '~/core/store';
import { hasUnsentRecords } from '~/device/account';
import { DataManager, SyncManager, SyncType } from '~/platform';
import { EStagedProductMode } from '~/schema';
import { type PlainCloud, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import { findRow, type ProductRow, toEntry } from '../rules/rows';
import { writeProducts } from './writeProducts';

let cloud: PlainCloud;
let device: Awaited<ReturnType<typeof startPlainDevice>>;
beforeEach(async () => {
  cloud = startPlainCloud({
    Product: [{ ProductId: 'SEAL' }],
    ProductStock: [{ ProductStockId: 'seals', ProductId: 'SEAL', StorageLocation: 'VAN', Stock: 9 }],
  });
  device = await startPlainDevice(cloud);
});
afterEach(() => device.stop());

const place = { productId: 'SEAL', storageLocation: 'VAN' };

/** Takes two seals for the order. Answers whether that was stored. */
async function takeTwo(writesLeft = Number.POSITIVE_INFINITY): Promise<boolean> {
  device.openOrder();
  await store.dispatch.products.getProducts([place]);
  const row = findRow(store.getState().products.data, place) as ProductRow;
  const entries = [toEntry(row, { mode: EStagedProductMode.ADD, quantity: 2 })];
  await store.dispatch.products.addStaged({ entries });
  // Set only after reading and staging, so that the limit counts the writes of storing alone.
  device.host.writesLeft = writesLeft;
  return writeProducts().catch(() => false);
}

/** What is in stock, and how many times somebody has taken from it. */
const look = async () => [
  (await Api.getOrThrow('ProductStock', 'seals'))?.Stock,
  await Api.count('ProductConfirmation'),
];

it.each([
  ['as the cloud has sent it', {}],
  ['without a stamp', { ChangeControl: undefined }],
])('corrects the stock until the next download: %s', async (_, more) => {
  const held = await Api.getOrThrow('ProductStock', 'seals');
  await DataManager.insertOrUpdateBusinessObject('ProductStock', null, 'seals', { ...held, ...more });
  await takeTwo();
  await takeTwo();
  expect(await look()).toEqual([5, 2]);
  cloud.write('ProductStock', { ProductStockId: 'seals', Stock: 20 });
  await device.sync();
  expect(await look()).toEqual([20, 2]);
  expect(await hasUnsentRecords()).toBe(false);
  // Two records for two confirmations, so the stock corrections are not among them.
  expect(cloud.takeSent()).toHaveLength(2);
});

it.each([
  ['at once', false, 7, 5],
  ['after a download has brought the same stock again', true, 9, 9],
])(
  'takes a part with its stock or not at all, if the app is killed and started %s',
  async (_, isDownloaded, before, after) => {
    await takeTwo();
    let isStored = false;
    // Each round allows one more write, until a save gets through. A save cut off leaves 7 and 1
    // confirmation, as after the first take; a complete one leaves 5 and 2. After a download the
    // stock is 9 either way, as the cloud still says, and only the count differs.
    for (let writes = 1; !isStored; writes++) {
      isStored = await takeTwo(writes);
      device.host.layBridge();
      if (isDownloaded) await SyncManager.startSync(SyncType.FullSync);
      await device.start();
      expect(await look(), `killed after ${writes} writes`).toEqual(isStored ? [after, 2] : [before, 1]);
    }
  },
);
