import { Api, type ApiQuery, whereIn } from '~/core/api';
import { distinct, groupBy } from '~/core/helpers/lists';
import { generateKey } from '~/core/labels';
import { type Condition, contains } from '~/core/search';
import { store } from '~/core/store';
import { ExtensionFieldIdEnum, type RecordOf } from '~/schema';
import { type AssetRow, byTitle, notDeleted, queryAssets, titleColumns } from './assetRows';
import { getAssetDisplayId } from './assets';
import type { AssetListEntry } from './listEntries';

/** An asset with everything that its row in a list shows. */
export interface AssetListRow extends AssetRow {
  /** The asset above it. */
  parent?: { id: string; title: string };
  /** Whether there are assets below it. */
  hasChildren?: boolean;
  /** The groups of attributes that classify it. */
  groups?: RecordOf<'AssetModelData'>['AssetAttributeGroups'];
  /** The ids of its measuring points. */
  points?: string[];
  /** Its entry in the order's list. */
  entry?: AssetListEntry;
  /** What is below it in the order's list. */
  children?: AssetListRow[];
}

/** Which assets a list shows, and in which order. */
export interface AssetListQuery {
  /** Shows this asset and those directly below it, whatever the user searches for. */
  parentId?: string;
  search?: string;
  /** A pool and one of its fields, such as "AssetTexts.Title". */
  sort?: string;
  orderBy?: 'asc' | 'desc';
  /** The chosen filters. An asset has to match one of them. */
  filters?: string[];
  /** The assets with checklists or smart forms. Only an order gives assets some. */
  withForms?: string[];
}

/** The title that users see. */
export const getAssetTitle = ({
  Asset,
  AssetTexts,
}: {
  Asset: RecordOf<'Asset'>;
  AssetTexts?: RecordOf<'AssetTexts'>;
}) => AssetTexts?.Title || Asset.Title || '';

const asset = (column: string) => Api.getTableName('Asset', column);

/** Selects assets from all on the device. Those marked deleted are left out. */
export function toListQuery({
  parentId = '',
  search = '',
  sort,
  orderBy,
  ...list
}: AssetListQuery): ApiQuery {
  const conditions: Condition[] = [[notDeleted()]];
  if (parentId) {
    conditions.push([`(${asset('SuperiorAssetId')} = ? OR ${asset('AssetId')} = ?)`, parentId, parentId]);
  } else if (search.trim()) {
    const columns = ['AssetId', 'ExternalId', 'MobileIndex'].map(asset);
    conditions.push(contains([...columns, ...titleColumns()], search));
  }
  const chosen = toFilter(list);
  if (chosen && parentId)
    conditions.push([`(${chosen[0]} OR ${asset('AssetId')} = ?)`, ...chosen.slice(1), parentId]);
  else if (chosen) conditions.push(chosen);
  return {
    selection: conditions.map(([sql]) => sql).join(' AND '),
    selectionArgs: conditions.flatMap(([, ...values]) => values),
    orderBy: `${toColumn(sort)} ${orderBy === 'desc' ? 'DESC' : 'ASC'}`,
  };
}

function toFilter({ filters = [], withForms = [] }: AssetListQuery): Condition | undefined {
  if (!filters.length) return undefined;
  const model = (column: string) => Api.getTableName('AssetModelData', column);
  const classified = `${asset('AssetId')} IN (SELECT ${model('AssetId')} FROM ${Api.getTableName('AssetModelData')}
    WHERE ${model('AssetAttributeGroups')} IS NOT NULL)`;
  const forms = whereIn(asset('AssetId'), withForms);
  const hasForms = filters.includes('CHECKLISTS') && withForms.length > 0;
  const point = (column: string) => Api.getTableName('MeasuringDefinition', column);
  const measured = `${asset('AssetId')} IN (SELECT ${point('ObjectId')} FROM ${Api.getTableName('MeasuringDefinition')}
    WHERE ${Api.generateDeleteSelection(['MeasuringDefinition'])})`;
  const conditions = [
    filters.includes('CLASSIFICATIONS') && classified,
    filters.includes('MEASUREMENT_POINTS') && measured,
    hasForms && forms.selection,
  ];
  return [`(${conditions.filter(Boolean).join(' OR ') || 'FALSE'})`, ...(hasForms ? withForms : [])];
}

/** The column by which a list is sorted: titles and ids as the rows show them, and fields of the asset. */
function toColumn(sort = '') {
  const field = sort.replace('Asset.', '');
  if (field === 'AssetCategoryId' || field in ExtensionFieldIdEnum) return asset(field);
  if (sort === 'AssetTexts.AssetId')
    return `COALESCE(NULLIF(${asset('ExternalId')}, ''), ${asset('AssetId')}) COLLATE NOCASE`;
  return byTitle();
}

/** Adds what the rows show of other records. This is read once for all of them. */
export async function completeRows(found: Map<string, AssetRow>): Promise<AssetListRow[]> {
  const rows = [...found.values()];
  const ids = rows.map(({ Asset }) => Asset.AssetId ?? '');
  const parentIds = distinct(rows.map(({ Asset }) => Asset.SuperiorAssetId));
  const below = whereIn('SuperiorAssetId', ids);
  const [parents, children, models, points] = await Promise.all([
    queryAssets(whereIn(asset('AssetId'), parentIds)),
    Api.get('Asset', {
      ...below,
      selection: `${below.selection} AND ${notDeleted()}`,
      columns: ['SuperiorAssetId'],
      groupBy: 'SuperiorAssetId',
    }),
    Api.get('AssetModelData', whereIn('AssetId', ids)),
    Api.get('MeasuringDefinition', whereIn('ObjectId', ids)),
  ]);
  // The rows of the asset browser tell whether all points are read.
  await store.dispatch.measuringDefinitions.getReadings([...(points?.keys() ?? [])]);
  const byId = new Map(Array.from(parents?.values() ?? [], parent => [parent.Asset.AssetId, parent]));
  const withChildren = new Set(Array.from(children?.values() ?? [], child => child.SuperiorAssetId));
  const byAsset = groupBy([...(models?.values() ?? [])], ({ AssetId }) => AssetId);
  const pointsByAsset = groupBy([...(points?.values() ?? [])], ({ ObjectId }) => ObjectId);
  return rows.map(row => {
    const parent = byId.get(row.Asset.SuperiorAssetId);
    return {
      ...row,
      parent: parent && { id: generateKey(getAssetDisplayId(parent.Asset)), title: getAssetTitle(parent) },
      hasChildren: withChildren.has(row.Asset.AssetId),
      groups: byAsset
        .get(row.Asset.AssetId)
        ?.flatMap(({ AssetAttributeGroups = [] }) => AssetAttributeGroups),
      points: pointsByAsset
        .get(row.Asset.AssetId)
        ?.map(({ MeasuringDefinitionId = '' }) => MeasuringDefinitionId),
    };
  });
}
