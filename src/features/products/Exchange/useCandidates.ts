/*
 * Reads the assets on the open order whose exchange type equals the product's type. The ids come
 * from the store, the records from a query that runs again when the ids or the type change.
 */
import { useSelector } from 'react-redux';
import { Api, whereIn } from '~/core/api';
import { distinct } from '~/core/helpers/lists';
import type { RootState } from '~/core/store';
import { useAsyncEffect } from '~/hooks/useAsyncEffect';
import { type AssetRow, queryAssets } from '~/models/assets/assetRows';
import { selectOrder } from '~/models/orders/orders';
import type { RecordOf } from '~/schema';

/** The assets of the open order that a unit of this product can replace. Undefined while they load. */
export function useCandidates({ Type }: RecordOf<'Product'>): AssetRow[] | undefined {
  const ids = useSelector((state: RootState) => selectOrder(state).AssetList ?? none).map(
    ({ AssetId }) => AssetId,
  );
  const { data } = useAsyncEffect(() => readAssets(distinct(ids), Type), undefined, [Type, ids.join()]);
  return data;
}

/**
 * One shared list, since a new one on each call would look like a change to `useSelector`.
 */
const none: NonNullable<RecordOf<'WorkOrder'>['AssetList']> = [];

async function readAssets(ids: string[], type?: string): Promise<AssetRow[]> {
  // Answers an empty list, not undefined, which would read as still loading.
  if (!type || !ids.length) return [];
  const { selection, selectionArgs } = whereIn(Api.getTableName('Asset', 'AssetId'), ids);
  const found = await queryAssets({
    selection: `${selection} AND ${Api.getTableName('Asset', 'ExchangeType')} = ?`,
    selectionArgs: [...selectionArgs, type],
  });
  return [...(found?.values() ?? [])];
}
