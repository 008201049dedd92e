import { expect, test } from 'vitest';
import { BOQueryBuilder, DataManager, SyncManager, SyncType } from '~/platform';
import { Pool } from '~/schema';
import { startDevice } from '~tests/device';

test('x', async () => {
  let t = performance.now();
  const device = await startDevice({ cloud: { records: { Asset: [{ AssetId: '1', Title: 'x' }] } } });
  console.log('start', performance.now() - t);
  t = performance.now();
  await startDevice();
  console.log('start', performance.now() - t);
  const d2 = await startDevice({ cloud: { records: { Asset: [{ AssetId: '1', Title: 'x' }] } } });
  await SyncManager.startSync(SyncType.FullSync);
  console.log(await DataManager.queryBusinessObjects(new BOQueryBuilder(Pool.Asset).build()), d2.errors);
});
