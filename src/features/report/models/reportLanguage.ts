import { Api, whereIn } from '~/core/api';
import { distinct } from '~/core/helpers/lists';
import type { RootState } from '~/core/store';
import { getLanguage } from '~/i18n';
import { selectOrder } from '~/models/orders/orders';
import { selectConfirmations } from '../../products/models/orderParts';
import { withoutZeros } from '../../products/rules/ids';

/** The language that was chosen for the report, or else the app's. */
export const getReportLanguage = ({ signature }: RootState) => signature.language || getLanguage();

/** What assets and parts are called, by id. The ids of parts have no leading zeros. */
export interface Names {
  assets: Map<string | undefined, string | undefined>;
  parts: Map<string, string | undefined>;
}

/** Reads the names in the language of the report. The store only has those in the app's language. */
export async function readNames(state: RootState): Promise<Names | undefined> {
  const language = getReportLanguage(state);
  if (language === getLanguage()) return undefined;
  const inLanguage = (column: string, ids: string[]) => {
    const { selection, selectionArgs } = whereIn(column, ids);
    return { selection: `${selection} AND Language = ?`, selectionArgs: [...selectionArgs, language] };
  };
  const { AssetId, AssetLocationId } = selectOrder(state);
  const parts = selectConfirmations(state).map(({ ProductId }) => withoutZeros(ProductId));
  const [assetTexts, productTexts] = await Promise.all([
    Api.get('AssetTexts', inLanguage('AssetId', distinct([AssetId, AssetLocationId]))),
    Api.get('ProductText', inLanguage("ltrim(ProductId, '0')", distinct(parts))),
  ]);
  return {
    assets: new Map(Array.from(assetTexts?.values() ?? [], ({ AssetId, Title }) => [AssetId, Title])),
    parts: new Map(
      Array.from(productTexts?.values() ?? [], ({ ProductId, Text }) => [withoutZeros(ProductId), Text]),
    ),
  };
}
