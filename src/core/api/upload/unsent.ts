import { EDataSource, hasPictures, type PoolName, schema } from '~/schema';
import { toRecordId } from '../places';
import { getStored } from '../read';
import { sourceOf, timeStampOf } from '../stamp';

/** A version of a record: each change gives the record a later stamp. */
export interface Version {
  poolname: PoolName;
  key: string;
  stamp?: number;
  /** To which kind of record a file belongs, or with which report an e-mail goes. Only `findWritten` tells it. */
  owner?: string;
  /** With which assignment to an order it was written, or to which other record a picture belongs. Only `findWritten` tells it. */
  assignment?: string;
}

/** A version with its content, ready to be sent. */
export interface Unsent extends Version {
  /** The whole record as JSON. */
  data: string;
}

const ASSIGNMENT = 'WorkOrderSchedulingAssignmentId';
type Found = { TimeStamp?: number } & Partial<Record<'ObjectId' | 'ObjectType' | typeof ASSIGNMENT, string>>;

/** The versions that the device has written in a pool. Their content can be large, so it is only read to be sent. */
export async function findWritten(poolname: PoolName): Promise<Version[]> {
  const isFile = poolname === 'Attachment';
  const owner = isFile ? 'ObjectType' : poolname === 'Message' ? 'ObjectId' : undefined;
  const hasAssignment = schema[poolname].columns.some(({ name }) => name === ASSIGNMENT);
  const written = await getStored(poolname, {
    selection: 'Source = ?',
    selectionArgs: [EDataSource.MOBILE],
    columns: [
      'TimeStamp',
      ...(owner ? [owner] : []),
      ...(hasAssignment ? [ASSIGNMENT] : []),
      ...(isFile ? ['ObjectId'] : []),
    ],
    deleted: true,
  });
  return Array.from(written as Map<string, Found>, ([key, record]) => ({
    poolname,
    key,
    stamp: record.TimeStamp,
    owner: owner && record[owner],
    assignment: record[ASSIGNMENT] || (isFile ? record.ObjectId : undefined),
  }));
}

/**
 * Records with a lower rank are sent first. Pictures come after everything else, and files of tools come last: they aren't
 * made smaller, so the line or a gateway may let none of them through.
 */
export const rankOf = ({ poolname, owner }: Version) =>
  owner === 'Tool' ? 2 : Number(hasPictures(poolname));

/** Pictures cost data volume, so few of them are sent in vain. */
export const isPicture = ({ poolname }: Version) => poolname === 'Attachment';

/** The report that an e-mail brings to the customer. */
export const reportOf = ({ poolname, owner }: Version): Version | undefined =>
  poolname === 'Message' && owner ? { poolname: 'Attachment', key: owner } : undefined;

const shared: readonly PoolName[] = [
  'AssetUpdate',
  'ComponentExchange',
  'DeviceReplacement',
  'Ticket',
  'WorkOrderSchedulingAssignment',
];
/** Whether records of other orders may need it, as the reading of a meter needs its installation. */
export const isShared = ({ poolname, assignment }: Version) => !assignment || shared.includes(poolname);

/** Other records may need a new order, though the user can have edited it since. An edit of one that the cloud has is a copy. */
export const isNewOrder = ({ poolname, key }: Version) => poolname === 'WorkOrder' && !key.startsWith('_');

/** New orders go before other records. Of two changes to the same asset the later one has to arrive last. */
export const byUrgency = (one: Version, other: Version) =>
  rankOf(one) - rankOf(other) ||
  Number(isNewOrder(other)) - Number(isNewOrder(one)) ||
  (one.stamp ?? 0) - (other.stamp ?? 0);

/** The stamp and the source of a record's present version. */
export async function findPresent({ poolname, key }: Version) {
  const query = { key, columns: ['TimeStamp', 'Source'], deleted: true };
  const found = (await getStored(poolname, query)) as Map<string, { TimeStamp?: number; Source?: string }>;
  const { TimeStamp: stamp, Source: source } = found.get(key) ?? {};
  return { stamp, source };
}

/**
 * How many characters are sent at a time, unless a single record has more. Other uploads and new orders wait no longer than
 * this takes.
 */
const PIECE = 250_000;

/** How many records a call has at most. */
export const CALL = 10;

/**
 * Reads the first of these records, as many as travel at a time. The user may have changed them since they were found, and those in
 * `gone` needn't be sent any more.
 */
export async function readPiece(versions: Version[]): Promise<{ piece: Unsent[]; gone: Version[] }> {
  const piece: Unsent[] = [];
  const gone: Version[] = [];
  let size = 0;
  for (const version of versions) {
    const record = await getStored(version.poolname, version.key);
    // In place of a failed save the pool may answer the earlier version, which can be the cloud's.
    if (record && sourceOf(record) === EDataSource.MOBILE) {
      const data = JSON.stringify(record);
      size += data.length;
      if (piece.length && size > PIECE) break;
      piece.push({ ...version, stamp: timeStampOf(record), data });
    } else gone.push(version);
  }
  return { piece, gone };
}

/**
 * Leaves out the messages whose report is neither in the same call nor in the cloud, since some firewalls refuse reports. The customer
 * would get an e-mail without it, and no other when it arrives.
 */
export async function withoutEmptyMessages(call: Unsent[], isAccepted: (version: Version) => boolean) {
  const keeps = await Promise.all(
    call.map(async message => {
      const report = reportOf(message);
      if (!report) return true;
      const { stamp, source } = await findPresent(report);
      const isWaiting = source === EDataSource.MOBILE && !isAccepted({ ...report, stamp });
      return !isWaiting || call.some(other => toRecordId(other) === toRecordId(report));
    }),
  );
  return call.filter((_, index) => keeps[index]);
}
