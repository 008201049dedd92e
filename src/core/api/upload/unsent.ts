import { EDataSource, hasPictures, type PoolName } from '~/schema';
import { getStored } from '../read';
import { sourceOf, timeStampOf } from '../stamp';

/** A version of a record: each change gives the record a later stamp. */
export interface Version {
  poolname: PoolName;
  key: string;
  stamp?: number;
  /** What the file of an attachment belongs to. Only `findWritten` tells it. */
  owner?: string;
  /** Whether the cloud has it, but has to get it once more. */
  isAgain?: boolean;
}

/** A version with its content, ready to be sent. */
export interface Unsent extends Version {
  /** The whole record as JSON. */
  data: string;
}

/** The versions that the device has written in a pool. Their content can be large, so it is only read to be sent. */
export async function findWritten(poolname: PoolName): Promise<Version[]> {
  const written = await getStored(poolname, {
    selection: 'Source = ?',
    selectionArgs: [EDataSource.MOBILE],
    columns: poolname === 'Attachment' ? ['TimeStamp', 'ObjectType'] : ['TimeStamp'],
    deleted: true,
  });
  return Array.from(
    written as Map<string, { TimeStamp?: number; ObjectType?: string }>,
    ([key, { TimeStamp: stamp, ObjectType: owner }]) => ({ poolname, key, stamp, owner }),
  );
}

/**
 * Records with a lower rank are sent first. Pictures come after everything else, and files of tools come last: they aren't
 * made smaller, so the line or a gateway may let none of them through.
 */
const rankOf = ({ poolname, owner }: Version) => (owner === 'Tool' ? 2 : Number(hasPictures(poolname)));

/** Of two changes to the same asset the later one has to arrive last. */
export const byUrgency = (one: Version, other: Version) =>
  rankOf(one) - rankOf(other) || (one.stamp ?? 0) - (other.stamp ?? 0);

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

/** Takes the next records out of the list and reads them. The user may have changed them since they were found. */
export async function takePiece(left: Version[], most = Number.POSITIVE_INFINITY): Promise<Unsent[]> {
  const piece: Unsent[] = [];
  let size = 0;
  while (left[0] && piece.length < most) {
    const { poolname, key } = left[0];
    // On a very slow line a picture may not get through.
    if (piece[0] && rankOf(left[0]) !== rankOf(piece[0])) break;
    const record = await getStored(poolname, key);
    // In place of a failed save the pool may answer the earlier version, which can be the cloud's.
    if (record && sourceOf(record) === EDataSource.MOBILE) {
      const data = JSON.stringify(record);
      size += data.length;
      if (piece.length && size > PIECE) break;
      piece.push({ ...left[0], stamp: timeStampOf(record), data });
    }
    left.shift();
  }
  return piece;
}

/**
 * Leaves out the messages whose report the cloud has refused, as some firewalls do. The customer would get an e-mail without it, and
 * no other when it arrives.
 */
export async function withoutEmptyMessages(piece: Unsent[], isAccepted: (version: Version) => boolean) {
  const keeps = await Promise.all(
    piece.map(async ({ poolname, data }) => {
      if (poolname !== 'Message') return true;
      const key: string = JSON.parse(data).ObjectId;
      const { stamp, source } = await findPresent({ poolname: 'Attachment', key });
      const isWaiting = source === EDataSource.MOBILE && !isAccepted({ poolname: 'Attachment', key, stamp });
      return !isWaiting || piece.some(other => other.poolname === 'Attachment' && other.key === key);
    }),
  );
  return piece.filter((_, index) => keeps[index]);
}
