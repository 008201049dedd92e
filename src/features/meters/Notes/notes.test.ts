import { expect, test } from 'vitest';
import { startApp } from '~tests/app';
import { addNote, editNote, selectDeviceNotes } from './notes';

test('changes of notes keep all others, also those of a device that isn’t loaded yet', async () => {
  const hint = (HintId: string) => ({ HintId, Type: 'ACCESS', Text: HintId });
  const meter = (AssetId: string, ...ids: string[]) => ({ AssetId, Metering: { Hints: ids.map(hint) } });
  const app = await startApp({ records: { Asset: [meter('old', 'panel', 'key'), meter('garden', 'lid')] } });
  const { dispatch, getState } = app.store;
  dispatch.orders.addOrders({ O: { OrderId: 'O', AssetList: [{ AssetId: 'old' }, { AssetId: 'garden' }] } });
  dispatch.orders.setSelectedId('O');

  await Promise.all([
    addNote({ HintId: 'dog', Text: 'Beware' }),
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
