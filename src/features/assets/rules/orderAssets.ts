import { groupBy } from '~/core/helpers/lists';
import { searchFor } from '~/core/search';
import { compareTexts } from '~/core/sorting';
import { type AssetListQuery, type AssetListRow, getAssetTitle } from '~/models/assets/assetList';
import { getAssetDisplayId } from '~/models/assets/assets';
import { type AssetListEntry, hasForms } from '~/models/assets/listEntries';

/** A row for each entry of an order's list. If the device lacks the asset, the row has only its id. */
export function toEntryRows(entries: AssetListEntry[], found: AssetListRow[]): AssetListRow[] {
  const byId = new Map(found.map(row => [row.Asset.AssetId, row]));
  return entries.map(entry => ({
    ...(byId.get(entry.AssetId) ?? { Asset: { AssetId: entry.AssetId }, AssetTexts: {} }),
    entry,
  }));
}

/**
 * Puts each row below the one for the asset above it, and answers the topmost rows. Assets that refer to each other in a
 * ring are listed, too.
 */
export function toTree(rows: AssetListRow[]): AssetListRow[] {
  const nodes = rows.map(row => ({ ...row, children: [] as AssetListRow[] }));
  const ids = new Set(nodes.map(({ Asset }) => Asset.AssetId));
  const below = groupBy(nodes, ({ Asset }) => Asset.SuperiorAssetId);
  const placed = new Set<AssetListRow>();
  function place(node: (typeof nodes)[number]) {
    placed.add(node);
    for (const child of below.get(node.Asset.AssetId) ?? []) {
      if (!placed.has(child)) node.children.push(place(child));
    }
    return node;
  }
  const top = nodes.filter(({ Asset }) => !ids.has(Asset.SuperiorAssetId)).map(place);
  return [...top, ...nodes.flatMap(node => (placed.has(node) ? [] : place(node)))];
}

/** The row for an asset, followed by those below it. */
export function openLevel(tree: AssetListRow[], assetId: string): AssetListRow[] {
  for (const row of tree) {
    const { children = [] } = row;
    const found = row.Asset.AssetId === assetId ? [row, ...children] : openLevel(children, assetId);
    if (found.length) return found;
  }
  return [];
}

/** The rows that match the search and the filters, or that have such a row below them. */
export function findRows(
  rows: AssetListRow[],
  { search = '', filters = [] }: AssetListQuery,
): AssetListRow[] {
  const isSearched = searchFor(search);
  const isFound = ({
    Asset,
    AssetTexts,
    groups = [],
    points = [],
    entry,
    children = [],
  }: AssetListRow): boolean =>
    (isSearched(Asset.AssetId, Asset.ExternalId, AssetTexts.Title, Asset.Title, Asset.MobileIndex) &&
      (!filters.length ||
        (filters.includes('CLASSIFICATIONS') && groups.length > 0) ||
        (filters.includes('MEASUREMENT_POINTS') && points.length > 0) ||
        (filters.includes('CHECKLISTS') && hasForms(entry)))) ||
    children.some(isFound);
  return rows.filter(isFound);
}

/** Sorts by what the rows show. */
export function sortRows(rows: AssetListRow[], { sort = '', orderBy }: AssetListQuery): AssetListRow[] {
  const toKey = (row: AssetListRow) => {
    if (sort === 'AssetTexts.AssetId') return getAssetDisplayId(row.Asset);
    const field = sort.startsWith('Asset.') && sort.slice('Asset.'.length);
    return field ? String(row.Asset[field as keyof typeof row.Asset] ?? '') : getAssetTitle(row);
  };
  const direction = orderBy === 'desc' ? -1 : 1;
  return rows
    .map(row => ({ row, key: toKey(row) }))
    .sort((one, other) => direction * compareTexts(one.key, other.key))
    .map(({ row }) => row);
}
