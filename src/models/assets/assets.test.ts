/*
 * Checks how assets get from stored records into the store, and what selectors, searches and walks
 * through the tree answer. The cases with an app give it the same small tree. Those about loading
 * add an order, and settings that decide which assets are read. The last case calls a plain
 * function on the tree and starts no app.
 */
import { afterEach, expect, it } from 'vitest';
import { setLanguage } from '~/i18n';
import type { RecordOf } from '~/schema';
import { startWithOrder } from '~tests/order';
import { findAssetChildrenRecursive, selectAssetsByAssetList } from './assetSelectors';
import { selectAssetById } from './assets';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

/**
 * An empty SuperiorAssetId makes a root. The type matters to the search, which leaves locations
 * out unless told otherwise.
 */
const asset = (AssetId: string, SuperiorAssetId = '', Type = 'ASSET') => ({ AssetId, SuperiorAssetId, Type });
/**
 * The id has the form under which the store looks texts up, such as "cellar~DE", so one asset can
 * hold texts in several languages side by side.
 */
const text = (AssetId: string, Title: string, Language = 'EN') => ({
  AssetTextId: `${AssetId}~${Language}`,
  AssetId,
  Language,
  Title,
});

/**
 * A cellar with a pump, whose motor has a fan. Two further assets refer to each other in a ring, as after a faulty
 * import.
 */
const tree = {
  Asset: [
    asset('cellar', '', 'LOCATION'),
    asset('pump', 'cellar'),
    asset('motor', 'pump'),
    asset('fan', 'motor'),
    asset('valve_1', 'cellar'),
    asset('valveA1', 'cellar'),
    asset('ring-1', 'ring-2'),
    asset('ring-2', 'ring-1'),
  ],
  AssetTexts: [text('cellar', 'Cellar'), text('cellar', 'Keller', 'DE'), text('pump', 'Well pump')],
};
const settings = (more: RecordOf<'WorkOrderSettings'>) => ({
  WorkOrderSettings: [{ WorkOrderSettingsId: 'more', Organizations: ['north'], ...more }],
});
/**
 * Shares its organization with the settings above, so that they apply to it.
 */
const order = (more: RecordOf<'WorkOrder'>) => ({
  WorkOrder: [{ OrderId: 'pump', OrderTypeId: 'REPAIR', OrganizationId: 'north', ...more }],
});
const held = () => Object.keys(app.store.getState().assets.byId);

const placeField = { Fields: [{ Key: 'ASSET_LOCATION', IsVisible: true }] };
// No case switches on Asset.IsVisible, so the order's own asset, the pump, stays out of the store
// and just its location can appear.
it.each([
  { by: 'no settings', more: {}, expected: [] },
  {
    by: 'the mobile settings',
    more: {
      MobileSettings: [{ MobileSettingsId: 'all', Organizations: ['north'], WorkOrders: placeField }],
    },
    expected: ['cellar'],
  },
  { by: 'the order settings', more: settings({ WorkOrderDetails: placeField }), expected: ['cellar'] },
])('loads the locations of orders as $by say', async ({ more, expected }) => {
  app = await startWithOrder({ ...tree, ...order({ AssetId: 'pump', AssetLocationId: 'cellar' }), ...more });
  expect(held()).toEqual(expected);
  // With nothing loaded, expected[0] is undefined, and so must the title be.
  expect(selectAssetById(app.store.getState(), 'cellar').AssetTexts?.Title).toBe(expected[0] && 'Cellar');
});

it('loads the assets of an opened order, and keeps assets that are added meanwhile', async () => {
  // No record exists for "gone", so its entry has to drop out of the selected list.
  const AssetList = [
    { AssetListId: 'first', AssetId: 'valve_1', CheckListIds: ['TIGHT'] },
    { AssetListId: 'second', AssetId: 'gone' },
  ];
  app = await startWithOrder({
    ...tree,
    ...order({ AssetId: 'pump', AssetLocationId: 'cellar', AssetList }),
    ...settings({ Asset: { IsVisible: true }, UtilitiesManagement: { IsVisible: true } }),
  });
  const { assets } = app.store.dispatch;
  expect(held()).toEqual(['pump']);
  // Not awaited yet: the fan arrives while the order's assets are still being read. It survives
  // because setAssets merges into byId instead of replacing it.
  const opening = assets.getWorkAssets();
  await assets.getAssetById('fan');
  await opening;
  expect(held().toSorted()).toEqual(['cellar', 'fan', 'pump', 'valve_1']);
  expect(selectAssetsByAssetList(app.store.getState(), AssetList)).toMatchObject([
    { AssetId: 'valve_1', AssetListId: 'first', ChecklistIds: ['TIGHT'] },
  ]);

  // The store has just the English text of the cellar by now. Loading again looks for "cellar~DE",
  // so the title changes with the language.
  setLanguage('DE');
  await assets.getWorkAssets();
  expect(selectAssetById(app.store.getState(), 'cellar').AssetTexts?.Title).toBe('Keller');
});

it('finds assets by id and title, and everything below a parent', async () => {
  app = await startWithOrder(tree);
  const { searchAssets, findLocation, getAssetByIdAndType, getAssetById } = app.store.dispatch.assets;
  const search = async (query: Parameters<typeof searchAssets>[0]) =>
    (await searchAssets(query)).map(({ Asset }) => Asset.AssetId);

  expect(await search({ search: 'WELL' })).toEqual(['pump']);
  // The underscore must count as a plain character. As an SQL wildcard it would also match "eA1"
  // in valveA1.
  expect(await search({ search: 'e_1' })).toEqual(['valve_1']);
  expect(await search({ search: 'cell' })).toEqual([]);
  expect(await search({ search: 'cell', ignoreTypeCheck: true })).toEqual(['cellar']);
  expect(await search({ limit: 2 })).toEqual(['pump', 'motor']);
  // A blank search filters nothing. The answer goes level by level: first what is directly below
  // the cellar, then the motor, then the fan.
  expect(await search({ parentId: 'cellar', search: '   ' })).toEqual([
    'pump',
    'valve_1',
    'valveA1',
    'motor',
    'fan',
  ]);
  expect(await search({ parentId: 'cellar', search: 'm' })).toEqual(['pump', 'motor']);
  // The walk has to end although the ring never does. The parent itself is found once, as it lies
  // below ring-2.
  expect(await search({ parentId: 'ring-1' })).toEqual(['ring-2', 'ring-1']);

  expect((await findLocation('fan'))?.AssetTexts.Title).toBe('Cellar');
  expect((await findLocation('cellar'))?.Asset.AssetId).toBe('cellar');
  // Climbing the ring meets no location, so there is nothing to answer.
  expect(await findLocation('ring-1')).toBeUndefined();
  expect(await findLocation('')).toBeUndefined();

  // The pump exists, but not as a location. The lookup by type fails, and the fallback answers
  // only once getAssetById has put the pump into the store.
  const place = { id: 'pump', type: 'LOCATION' } as const;
  expect(await getAssetByIdAndType(place)).toBeUndefined();
  expect((await getAssetById('pump'))?.AssetTexts?.Title).toBe('Well pump');
  expect(await getAssetByIdAndType(place)).toMatchObject({
    Asset: { AssetId: 'pump' },
    AssetTexts: { Title: 'Well pump' },
  });
});

it('collects everything below an asset', () => {
  const below = (id: string) => findAssetChildrenRecursive(tree.Asset, id);
  // Here the fan comes before the motor and the pump that carry it, unlike in the search by
  // parent.
  expect(below('cellar')).toEqual(['fan', 'motor', 'pump', 'valve_1', 'valveA1']);
  expect(below('ring-1')).toEqual(['ring-1', 'ring-2']);
});
