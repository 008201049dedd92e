/*
 * Checks which assets a list query finds, in which order, and what is added to the rows from other
 * pools. One app with five assets serves all tests, which is possible because they only read. Each
 * query runs through toListQuery, queryAssets and completeRows in turn.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startApp } from '~tests/app';
import { type AssetListQuery, completeRows, toListQuery } from './assetList';
import { queryAssets } from './assetRows';

let app: Awaited<ReturnType<typeof startApp>>;

const below = (SuperiorAssetId: string) => ({ SuperiorAssetId, Type: 'ASSET' });
const group = [{ AssetAttributeGroupId: 'HYDRAULICS' }];

// The assets form a chain: 2 and 3 are below 1, 4 is below 3, and the deleted 5 is below 4. Asset
// 4 has an empty English title, so its own title has to step in.
beforeAll(async () => {
  app = await startApp({
    records: {
      Asset: [
        { AssetId: '1', ExternalId: 'HALL', Title: 'In the back end: hall', Type: 'LOCATION' },
        { AssetId: '2', Title: 'pump 50%', ...below('1') },
        { AssetId: '3', Title: 'Pump 500', ExternalId: 'B-3', ...below('1') },
        { AssetId: '4', Title: 'Motor', MobileIndex: 'M_1 "left"', ...below('3') },
        { AssetId: '5', Title: 'Scrapped pump', ChangeControl: { Deleted: 'X' }, ...below('4') },
      ],
      AssetTexts: [
        { AssetTextId: '1~EN', AssetId: '1', Language: 'EN', Title: 'Pump hall' },
        { AssetTextId: '1~DE', AssetId: '1', Language: 'DE', Title: 'Halle' },
        { AssetTextId: '4~EN', AssetId: '4', Language: 'EN', Title: '' },
      ],
      AssetModelData: [
        { AssetModelDataId: 'a', AssetId: '2', AssetAttributeGroups: [] },
        { AssetModelDataId: 'b', AssetId: '3', AssetAttributeGroups: group },
      ],
    },
  });
});
afterAll(() => app.stop());

const read = async (query: AssetListQuery) =>
  completeRows((await queryAssets(toListQuery(query))) ?? new Map());

// By title the order is Motor, pump 50%, Pump 500, Pump hall, as "%" sorts before "0". A sort that
// isn't a known field falls back to this order. "halle" finds nothing because that title is
// German, and a parentId switches the search off but keeps the parent in a filtered list.
it.each<[AssetListQuery, ids: string]>([
  [{}, '4 2 3 1'],
  [{ orderBy: 'desc' }, '1 3 2 4'],
  [{ sort: 'AssetTexts.AssetId' }, '2 4 3 1'],
  [{ sort: `Asset.Title, (SELECT 1)` }, '4 2 3 1'],
  [{ search: ' PUMP ' }, '2 3 1'],
  [{ search: '50%' }, '2'],
  [{ search: 'm_1 "' }, '4'],
  [{ search: 'halle' }, ''],
  [{ parentId: '1', search: 'motor' }, '2 3 1'],
  [{ filters: ['CLASSIFICATIONS'] }, '3'],
  [{ filters: ['CLASSIFICATIONS'], parentId: '1' }, '3 1'],
  [{ filters: ['CHECKLISTS'] }, ''],
  [{ filters: ['CHECKLISTS', 'CLASSIFICATIONS'], withForms: ['4'] }, '4 3'],
])('%j lists %s', async (query, ids) => {
  expect((await read(query)).map(({ Asset }) => Asset.AssetId).join(' ')).toBe(ids);
});

it('reads what the rows show of other records', async () => {
  // Descending by the ids that users see, the rows are HALL, B-3, 4 and 2, so the three names
  // stand for assets 1, 3 and 4.
  const [hall, pump, motor] = (await read({ sort: 'AssetTexts.AssetId', orderBy: 'desc' })) ?? [];
  expect(hall).toMatchObject({ parent: undefined, hasChildren: true });
  expect(pump).toMatchObject({
    parent: { id: 'HALL', title: 'Pump hall' },
    hasChildren: true,
    groups: group,
  });
  // What is below the motor is marked deleted.
  expect(motor).toMatchObject({ parent: { id: 'B-3', title: 'Pump 500' }, hasChildren: false });
});
