import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useAssetRows } from '~/components/assets/useAssetRows';
import { distinct } from '~/core/helpers/lists';
import type { AssetListQuery, AssetListRow } from '~/models/assets/assetList';
import { type AssetListEntry, hasForms } from '~/models/assets/listEntries';
import { selectOrder } from '~/models/orders/orders';
import { findRows, openLevel, sortRows, toEntryRows, toTree } from '../rules/orderAssets';

export const AssetListMode = { List: 0, Hierarchy: 1, Map: 2 } as const;
export type AssetListMode = (typeof AssetListMode)[keyof typeof AssetListMode];

interface Asked extends AssetListQuery {
  mode: AssetListMode;
  isAssetBrowser: boolean;
}

const none: AssetListEntry[] = [];

/**
 * The rows of the asset list. Those of an order's list are all in memory. All assets on the device, and what is below an
 * asset outside of the order's tree, are read page by page.
 */
export function useAssetList({ mode, isAssetBrowser, ...query }: Asked) {
  const entries = useSelector(selectOrder).AssetList ?? none;
  const { parentId = '' } = query;
  const isPaged = isAssetBrowser || (parentId !== '' && mode !== AssetListMode.Hierarchy);
  const listed = isAssetBrowser ? none : entries;

  const ofOrder = useAssetRows(
    { ids: distinct(listed.map(({ AssetId }) => AssetId)) },
    { skip: isAssetBrowser, isImmediate: true },
  );
  const withForms = distinct(listed.filter(hasForms).map(({ AssetId }) => AssetId));
  const paged = useAssetRows(
    { ...query, withForms },
    { skip: !isPaged, usePagination: true, pageSize: 100, isImmediate: !isAssetBrowser || parentId !== '' },
  );

  const rows = useMemo(() => toEntryRows(listed, ofOrder.data), [listed, ofOrder.data]);
  const { search, sort, orderBy, filters } = query;
  const shown = useMemo((): AssetListRow[] => {
    if (isPaged)
      return paged.data.map(row => {
        const entry = listed.find(({ AssetId }) => AssetId === row.Asset.AssetId);
        return entry ? { ...row, entry } : row;
      });
    const tree = mode === AssetListMode.Hierarchy ? toTree(rows) : rows;
    if (parentId) return openLevel(tree, parentId);
    return sortRows(findRows(tree, { search, filters }), { sort, orderBy });
  }, [isPaged, paged.data, listed, mode, rows, parentId, search, filters, sort, orderBy]);

  const { isFetching, nextPage } = isPaged ? paged : ofOrder;
  return { rows: shown, isFetching, nextPage };
}
