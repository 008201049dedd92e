import { type CallIntegrationResponse, SyncManager } from '~/platform';
import { EDataSource, IntegrationName, type PoolName } from '~/schema';
import { inTurns } from '../async';
import { sliceIntoChunks } from '../helpers/lists';
import { askCloud, callData, IntegrationError, isSessionRefused, readResponse } from '../integration';
import { logFailure } from '../log';
import { isOnline } from '../network';
import { keepWork } from '../sync/download';
import { noteArrivals, readArrivals } from './arrived';
import { getStored } from './read';
import { type Refused, tellRefused } from './refused';
import { sourceOf, timeStampOf } from './stamp';
import { isSoftDeleted, RelevantPoolNamesArray } from './writtenPools';

/** A record in an upload. */
export interface UploadEntry {
  key: string;
  poolname: PoolName;
  /** The whole record as JSON. */
  data: string;
}

export interface Upload {
  /** Whether the cloud has accepted all records. */
  worked: boolean;
  /** Whether it has answered for all of them. Then a further try can't send more, unless something changes. */
  isAnswered: boolean;
  /** The accepted records, as they were sent. */
  accepted: UploadEntry[];
}

/**
 * Sends the records that the device has written, ten to a call. Those that the cloud refuses are sent again with every
 * upload. Rejects only when the cloud refuses the session.
 */
export const uploadRecords = (
  pools: readonly PoolName[] = RelevantPoolNamesArray,
  syncNewAssignments = false,
): Promise<Upload> => inTurn(() => findAndSend(pools, syncNewAssignments));

/** Uploads run one after the other, so that an older version of a record can't arrive after a newer one. */
const inTurn = inTurns();

async function findAndSend(pools: readonly PoolName[], syncNewAssignments: boolean): Promise<Upload> {
  const upload: Upload = { worked: true, isAnswered: true, accepted: [] };
  const fail = (failure: unknown, isAnswer = false) => {
    upload.worked = false;
    upload.isAnswered &&= isAnswer;
    logFailure('Error in uploadBOsToCloud method: ', failure);
  };
  if (!(await isOnline())) return { ...upload, worked: false, isAnswered: false };

  const found: UploadEntry[] = [];
  await Promise.all(
    pools.map(pool =>
      findUploads(pool).then(
        entries => found.push(...entries),
        failure => fail(failure),
      ),
    ),
  );
  const hasArrived = await readArrivals();
  upload.accepted.push(...found.filter(hasArrived));
  // Of two changes to the same asset the later one has to arrive last.
  const unsent = found
    .filter(entry => !hasArrived(entry))
    .sort((one, other) => changedOn(one) - changedOn(other));

  const refused: Refused[] = [];
  const take = (chunk: UploadEntry[], response?: CallIntegrationResponse) => {
    try {
      readResponse(response);
      upload.accepted.push(...chunk);
    } catch (failure) {
      if (isSessionRefused(failure)) throw failure;
      const named = findRefused(chunk, failure);
      fail(failure, named.length > 0);
      refused.push(...named);
      if (named.length) upload.accepted.push(...chunk.filter(entry => !named.some(no => isSame(no, entry))));
    }
  };
  try {
    for (const entries of inOrder(unsent)) {
      const chunks = sliceIntoChunks(entries, 10);
      await askCloud(async () => {
        const calls = chunks.map(chunk => callData(IntegrationName.CREATE_UPDATE_BO, chunk));
        const send = () => SyncManager.callIntegrations(calls, syncNewAssignments);
        const responses = await (syncNewAssignments ? keepWork(send) : send());
        chunks.forEach((chunk, index) => void take(chunk, responses[index]));
      });
    }
  } catch (failure) {
    if (isSessionRefused(failure)) throw failure;
    fail(failure);
  }
  await noteArrivals(pools, upload.accepted);
  await tellRefused(refused, upload.accepted);
  return upload;
}

const changedOn = ({ data }: UploadEntry) => timeStampOf(JSON.parse(data)) ?? 0;

const small: readonly PoolName[] = ['TimeConfirmation', 'Comment'];

/** On a slow line, times and comments shouldn't wait for pictures. All other records stay with theirs. */
function inOrder(entries: UploadEntry[]): UploadEntry[][] {
  const isFirst = ({ poolname }: UploadEntry) => small.includes(poolname);
  const hasPictures = entries.some(({ poolname }) => poolname === 'Attachment');
  const uploads = hasPictures
    ? [entries.filter(isFirst), entries.filter(entry => !isFirst(entry))]
    : [entries];
  return uploads.filter(({ length }) => length);
}

/** The records that the cloud has refused while it accepted the others of the call. */
function findRefused(chunk: UploadEntry[], failure: unknown): Refused[] {
  if (!(failure instanceof IntegrationError)) return [];
  const { refused = [] } = (failure.data ?? {}) as { refused?: (UploadEntry & { message?: string })[] };
  return chunk.flatMap(entry => {
    const no = refused.find(other => isSame(other, entry));
    return no ? { ...entry, reason: no.message || failure.message } : [];
  });
}

const isSame = (one: UploadEntry, other: UploadEntry) =>
  one.poolname === other.poolname && one.key === other.key;

/**
 * Whether the cloud has accepted the present version of each record that the device wrote in the pool. Rejects if the
 * pool can't be read.
 */
export async function isUploaded(pool: PoolName, { accepted }: Upload): Promise<boolean> {
  if (!isSoftDeleted(pool)) return true;
  const entries = await findUploads(pool);
  return entries.every(({ key, data }) =>
    accepted.some(sent => sent.poolname === pool && sent.key === key && sent.data === data),
  );
}

async function findUploads(poolname: PoolName): Promise<UploadEntry[]> {
  const written = await getStored(poolname, {
    selection: 'Source = ?',
    selectionArgs: [EDataSource.MOBILE],
    deleted: true,
  });
  // In place of a failed save the pool may answer the earlier versions, which can be the cloud's.
  return [...written]
    .filter(([, record]) => sourceOf(record) === EDataSource.MOBILE)
    .map(([key, record]) => ({ key, poolname, data: JSON.stringify(record) }));
}
