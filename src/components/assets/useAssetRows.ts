import { Api, whereIn } from '~/core/api';
import { createQueryHook } from '~/hooks/createQueryHook';
import { type AssetListQuery, completeRows, toListQuery } from '~/models/assets/assetList';
import { withTexts } from '~/models/assets/assetRows';

/** Reads the rows of a list of assets: those with these ids, or those that the query selects. */
export const useAssetRows = createQueryHook({
  query: async (given: AssetListQuery | { ids: string[] }) => ({
    businessObject: 'Asset',
    ...withTexts(
      'ids' in given ? whereIn(Api.getTableName('Asset', 'AssetId'), given.ids) : toListQuery(given),
    ),
  }),
  transformResponse: completeRows,
});
