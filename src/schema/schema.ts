import { type Column, columnsOf } from './columns';
import type { Fields, Kind, Kinds, ValueOf } from './fields';
import { Pool, type PoolName } from './pools';
import { assets } from './records/assets';
import { changeControl, stampColumns } from './records/blocks';
import { catalogs } from './records/catalogs';
import { documents } from './records/documents';
import { forms } from './records/forms';
import { messages } from './records/messages';
import { orders } from './records/orders';
import { people } from './records/people';
import { products } from './records/products';
import { readings } from './records/readings';
import { settings } from './records/settings';
import { statuses } from './records/statuses';
import { tickets } from './records/tickets';
import { times } from './records/times';

export const kinds = {
  ...assets,
  ...catalogs,
  ...documents,
  ...forms,
  ...messages,
  ...orders,
  ...people,
  ...products,
  ...readings,
  ...settings,
  ...statuses,
  ...tickets,
  ...times,
};

export type KindName = keyof typeof kinds & PoolName;

/** A record of a kind as its pool stores it. Any field may be missing. */
export type RecordOf<K extends KindName> = ValueOf<(typeof kinds)[K]['fields']>;

interface PoolSchema {
  readonly key: string;
  readonly fields: Fields;
  readonly columns: readonly Column[];
}

/** Every pool with its key, its fields and the columns of its table. */
export const schema = Object.fromEntries(
  Object.values(Pool).map((pool): [string, PoolSchema] => {
    const kind = (kinds as Kinds)[pool] ?? unknownKind(pool);
    return [pool, { key: kind.key, fields: kind.fields, columns: columnsOf(kind) }];
  }),
) as {
  readonly [P in PoolName]: P extends KindName
    ? PoolSchema & Pick<(typeof kinds)[P], 'key' | 'fields'>
    : PoolSchema;
};

/** A kind that the app doesn't read. It needs columns all the same, since the upload searches its pool. */
function unknownKind(pool: PoolName): Kind {
  const key = `${pool}Id`;
  return { key, fields: { [key]: 'text', ChangeControl: changeControl }, columns: stampColumns };
}
