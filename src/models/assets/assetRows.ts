import { Api, type ApiQuery, type JoinedRow } from '~/core/api';
import { type Condition, contains } from '~/core/search';
import { byText } from '~/core/sorting';
import { getLanguage } from '~/i18n';
import { EAssetType } from '~/schema';

/** An asset with its texts in the app's language. Without texts `AssetTexts` is empty. */
export type AssetRow = JoinedRow<'Asset' | 'AssetTexts'>;

const asset = (column: string) => Api.getTableName('Asset', column);
const text = (column: string) => Api.getTableName('AssetTexts', column);

/** Selects the assets that the office hasn't marked as deleted. */
export const notDeleted = () => `(${Api.generateDeleteSelection(['Asset'])})`;

/** The columns with an asset's title: that in the app's language and, for assets without one, their own. */
export const titleColumns = () => [text('Title'), asset('Title')] as const;

/** Sorts a query by the titles that the rows show. */
export function byTitle() {
  const [title, ownTitle] = titleColumns();
  return `CASE WHEN ${title} <> '' THEN ${byText(title)} ELSE ${byText(ownTitle)} END COLLATE NOCASE`;
}

/** Joins the texts in the app's language to a query for assets. Get the names of columns from `Api.getTableName`. */
export const withTexts = (query: ApiQuery) => ({
  ...query,
  joins: [
    `LEFT JOIN ${Api.getTableName('AssetTexts')} ` +
      `ON ${text('AssetId')} = ${asset('AssetId')} AND ${text('Language')} = ?`,
  ],
  selectionArgs: [getLanguage(), ...(query.selectionArgs ?? [])],
  relevantPoolJoins: ['Asset', 'AssetTexts'] as const,
});

/** Reads assets with their texts. */
export const queryAssets = (query: ApiQuery): Promise<Map<string, AssetRow> | undefined> =>
  Api.get('Asset', withTexts(query));

async function readRows(conditions: Condition[], limit = ''): Promise<AssetRow[]> {
  const found = await queryAssets({
    selection: conditions.map(([sql]) => sql).join(' AND '),
    selectionArgs: conditions.flatMap(([, ...values]) => values),
    limit,
  });
  return [...(found?.values() ?? [])];
}

/** The asset with this id. With a type it must also be of this type. */
export async function findAsset(id: string, type?: EAssetType): Promise<AssetRow | undefined> {
  const conditions: Condition[] = [[`${asset('AssetId')} = ?`, id]];
  if (type) conditions.push([`${asset('Type')} = ?`, type]);
  return (await readRows(conditions))[0];
}

export interface AssetSearch {
  parentId?: string;
  /** Part of an id or of a title. */
  search?: string;
  limit?: number;
  /** Finds locations, too. This only counts with a search text. */
  ignoreTypeCheck?: boolean;
}

/**
 * Finds assets by id or title. With a `parentId` it searches all levels below that asset, and lists parents before
 * their parts.
 */
export async function findAssets(
  { parentId, search, limit = 200, ignoreTypeCheck }: AssetSearch,
  seen = new Set<string>(),
): Promise<AssetRow[]> {
  const conditions: Condition[] = [];
  if (!search || !ignoreTypeCheck) conditions.push([`${asset('Type')} = ?`, EAssetType.ASSET]);
  if (parentId) conditions.push([`${asset('SuperiorAssetId')} = ?`, parentId]);
  if (search) {
    conditions.push(contains([asset('AssetId'), ...titleColumns()], search));
  }

  const found = (await readRows(conditions, String(limit))).filter(({ Asset: { AssetId = '' } }) => {
    const isNew = !seen.has(AssetId);
    seen.add(AssetId);
    return isNew;
  });
  const below: AssetRow[] = [];
  for (const { Asset } of parentId ? found : []) {
    below.push(...(await findAssets({ parentId: Asset.AssetId, search }, seen)));
  }
  return [...found, ...below];
}

/** The nearest location above the asset, or the asset itself if it is a location. */
export async function findLocationOf(id: string): Promise<AssetRow | undefined> {
  const seen = new Set<string>();
  for (let next = id; next && !seen.has(next); ) {
    seen.add(next);
    const row = await findAsset(next);
    if (row?.Asset.Type === EAssetType.LOCATION) return row;
    next = row?.Asset.SuperiorAssetId ?? '';
  }
  return undefined;
}
