import { Api } from '~/core/api';
import { type Condition, contains } from '~/core/search';
import { createQueryHook } from '~/hooks/createQueryHook';
import { type AssetRow, byTitle, notDeleted, titleColumns, withTexts } from '~/models/assets/assetRows';

interface DeviceQuery {
  search: string;
  /** A pool and one of its fields, such as "AssetTexts.Title". */
  sort: string;
  orderBy: 'asc' | 'desc';
  /** Only devices of this division, such as gas or water. Empty for all. */
  divisionId: string;
  /** The ids of devices that can't be chosen. */
  taken: string[];
}

/** The status of devices that lie ready in a store. */
const READY = 'I0184';

const asset = (column: string) => Api.getTableName('Asset', column);

export function toDeviceQuery({ search, sort, orderBy, divisionId, taken }: DeviceQuery) {
  const conditions: Condition[] = [
    [notDeleted()],
    [`${asset('Type')} = 'ASSET' AND ${asset('AssetStatusId')} = ?`, READY],
    divisionId ? [`${asset('DivisionId')} = ?`, divisionId] : [`${asset('DivisionId')} IS NOT NULL`],
  ];
  if (taken.length)
    conditions.push([`${asset('AssetId')} NOT IN (${taken.map(() => '?').join(',')})`, ...taken]);
  if (search.trim())
    conditions.push(
      contains(
        [...['AssetId', 'ExternalId', 'SerialNumber', 'MobileIndex'].map(asset), ...titleColumns()],
        search,
      ),
    );
  const column = sort === 'AssetTexts.Title' ? byTitle() : `${asset('SerialNumber')} COLLATE NOCASE`;
  return withTexts({
    selection: conditions.map(([sql]) => sql).join(' AND '),
    selectionArgs: conditions.flatMap(([, ...values]) => values),
    orderBy: `${column} ${orderBy === 'desc' ? 'DESC' : 'ASC'}`,
  });
}

/** Reads the devices that can be installed. */
export const useDevices = createQueryHook({
  query: async (given: DeviceQuery) => ({ businessObject: 'Asset', ...toDeviceQuery(given) }),
  transformResponse: async (found: Map<string, AssetRow>) => [...found.values()],
});
