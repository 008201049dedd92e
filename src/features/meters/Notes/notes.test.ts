import { expect, test } from 'vitest';
import { startApp } from '~tests/app';
import { addNote, editNote, selectDeviceNotes } from './notes';

test('a changed note keeps all others, and a new one belongs to the first device that is known', async () => {
  const hint = (HintId: string) => ({ HintId, Type: 'ACCESS', Text: HintId });
  const meter = (AssetId: string, ...ids: string[]) => ({ AssetId, Metering: { Hints: ids.map(hint) } });
  const app = await startApp({ records: { Asset: [meter('old', 'panel', 'key'), meter('garden', 'lid')] } });
  const { dispatch, getState } = app.store;
  const AssetList = ['unknown', 'old', 'garden'].map(AssetId => ({ AssetId }));
  dispatch.orders.addOrders({ O: { OrderId: 'O', AssetList } });
  dispatch.orders.setSelectedId('O');

  await addNote({ Text: 'Beware' });
  await Promise.all([
    editNote({ ...hint('key'), Text: 'At the porter', assetId: 'old' }),
    editNote({ ...hint('lid'), Text: 'Under a stone', assetId: 'garden' }),
  ]);
  expect(selectDeviceNotes(getState()).map(({ assetId, Text }) => `${assetId}: ${Text}`)).toEqual([
    'old: Beware',
    'old: panel',
    'old: At the porter',
    'garden: Under a stone',
  ]);
  await app.stop();
});
