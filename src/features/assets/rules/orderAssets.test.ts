/*
 * Checks how the entries of an order become a list, a tree, search results and a sorted table. The
 * rows and the tree are built once from the fixtures and shared by the tests, so no test may
 * change them.
 */
import { expect, it } from 'vitest';
import type { AssetListQuery } from '~/models/assets/assetList';
import { findRows, openLevel, sortRows, toEntryRows, toTree } from './orderAssets';

const asset = (AssetId: string, SuperiorAssetId = '', Title = '') => ({
  Asset: { AssetId, SuperiorAssetId },
  AssetTexts: { Title },
});
const found = [
  asset('hall', 'site', 'Pump hall'),
  asset('pump', 'hall', 'Well pump'),
  { ...asset('motor', 'pump', 'Motor 100 %'), groups: [{}] },
  asset('ring-1', 'ring-2'),
  asset('ring-2', 'ring-1'),
];
/**
 * 'motor' is listed twice and 'gone' is not in `found`, so duplicates and assets that the device
 * lacks are covered, too.
 */
const entries = ['motor', 'pump', 'gone', 'hall', 'ring-1', 'ring-2', 'motor'].map((AssetId, index) => ({
  AssetListId: `entry-${index}`,
  AssetId,
  CheckListIds: AssetId === 'gone' ? ['TIGHT'] : [],
}));
const rows = toEntryRows(entries, found);
const tree = toTree(rows);
const idsOf = (rows: typeof tree) => rows.map(({ Asset }) => Asset.AssetId);

// 'hall' is topmost because its 'site' has no entry. Of the two rings, the first one met goes to
// the top and takes the other below it.
it('shows every entry, once in the list and once in the tree', () => {
  expect(idsOf(rows)).toEqual(entries.map(({ AssetId }) => AssetId));
  expect(idsOf(tree)).toEqual(['gone', 'hall', 'ring-1']);
  expect(idsOf(openLevel(tree, 'pump'))).toEqual(['pump', 'motor', 'motor']);
  expect(openLevel(tree, 'pump')[2]?.entry?.AssetListId).toBe('entry-6');
  expect(openLevel(tree, 'unknown')).toEqual([]);
});

// 'motor' alone has '100 %' in its title, and it keeps 'hall' two levels above. CHECKLISTS with
// 'pump' finds nothing, as one row must meet both.
it.each<[AssetListQuery, string[]]>([
  [{ search: '100 %' }, ['hall']],
  [{ search: 'GONE' }, ['gone']],
  [{ filters: ['CLASSIFICATIONS'] }, ['hall']],
  [{ filters: ['CHECKLISTS'], search: 'pump' }, []],
  [{ filters: ['CHECKLISTS', 'CLASSIFICATIONS'] }, ['gone', 'hall']],
])('finds %j in the tree, also below its topmost rows', (query, expected) => {
  expect(idsOf(findRows(tree, query))).toEqual(expected);
});

// By superior id the keys are 'hall' for 'pump', 'pump' for 'motor' and 'site' for 'hall', which
// gives the last order.
it.each<[AssetListQuery, string[]]>([
  [{}, ['motor', 'hall', 'pump']],
  [{ sort: 'AssetTexts.AssetId', orderBy: 'desc' }, ['pump', 'motor', 'hall']],
  [{ sort: 'Asset.SuperiorAssetId' }, ['pump', 'motor', 'hall']],
])('sorts by what the rows show: %j', (query, expected) => {
  expect(idsOf(sortRows(found.slice(0, 3), query))).toEqual(expected);
});
