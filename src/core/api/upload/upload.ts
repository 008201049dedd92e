import { getGlobalT } from '~/i18n';
import { type CallIntegrationResponse, namedRefused, SyncManager } from '~/platform';
import {
  IntegrationName,
  isSoftDeleted,
  type PoolName,
  type RecordOf,
  RelevantPoolNamesArray,
} from '~/schema';
import { inTurns } from '../../async';
import { sliceIntoChunks } from '../../helpers/lists';
import {
  askCloud,
  callData,
  checkChange,
  IntegrationError,
  isSessionRefused,
  NO_REASON,
  readResponse,
} from '../../integration';
import { logFailure } from '../../log';
import { isOnline } from '../../network';
import { store } from '../../store';
import { downloadRecords, restoreWorkAfter } from '../../sync/download';
import { isDeleted } from '../stamp';
import { addAccepted, readAccepted } from './accepted';
import { giveUp, type Refused, tellRefused } from './refused';
import { isAboutRecords, planSingles } from './singles';
import { byUrgency, findWritten, takePiece, type Unsent, type Version, withoutEmptyMessages } from './unsent';

export interface Upload {
  /** Whether the cloud has accepted all records. */
  worked: boolean;
  /** Whether it has answered for all of them. Then a further try can't send more, unless something changes. */
  isAnswered: boolean;
  accepted: Version[];
  /** Whether the cloud has accepted some of them only now. */
  hasSent: boolean;
  /** Whether the cloud has refused some of them for good. The user knows of it, and the next upload gives them up. */
  hasOver: boolean;
}

/** Pieces are sent one after the other, so that an older version of a record can't arrive after a newer one. */
const inTurn = inTurns();

/** Only the calls to the cloud, without the download that may follow the last piece. */
const sending = inTurns();

/** Waits until the cloud has answered for the piece that is being sent. If there is none, this resolves at once. */
export const untilPieceIsSent = () => sending(async () => undefined);

/**
 * Sends the records that the device has written, ten to a call. Those of a refused call go once more, one by one. Records that the
 * cloud refuses are sent again with every upload, unless that is for good: then the upload after the one that has told the user
 * gives them up. `download` runs after the last piece and before anything else is sent. It also runs with `syncNewAssignments`,
 * since the host doesn't tell whether its own download has worked. Otherwise there is only a download if something was refused for
 * good: it can bring the reason, which the user then hears first. Rejects only when the cloud refuses the session.
 */
export async function uploadRecords(
  pools: readonly PoolName[] = RelevantPoolNamesArray,
  syncNewAssignments = false,
  download = syncNewAssignments ? downloadRecords : undefined,
): Promise<Upload> {
  const upload: Upload = { worked: true, isAnswered: true, accepted: [], hasSent: false, hasOver: false };
  let refused: Refused[] = [];
  const fail = (failure: unknown, isAnswer = false) => {
    upload.worked = false;
    upload.isAnswered &&= isAnswer;
    logFailure('Error in uploadBOsToCloud method: ', failure);
  };
  if (!(await isOnline())) return { ...upload, worked: false, isAnswered: false };

  const isAccepted = await readAccepted();
  const found = await Promise.all(
    pools.map(pool =>
      findWritten(pool).catch(failure => {
        fail(failure);
        return [];
      }),
    ),
  );
  const written = found.flat();
  upload.accepted.push(...written.filter(isAccepted));
  const left = written.filter(version => !isAccepted(version)).sort(byUrgency);
  const singles = planSingles(left, upload);

  async function sendPiece() {
    const piece = await takePiece(left, singles.areNext ? 1 : undefined);
    // Another upload may have sent some of them meanwhile.
    upload.accepted.push(...piece.filter(isAccepted).map(toVersion));
    const unsent = piece.filter(record => record.isAgain || !isAccepted(record));
    const ready = await withoutEmptyMessages(unsent, isAccepted);
    if (ready.length < unsent.length) Object.assign(upload, { worked: false, isAnswered: false });
    const chunks = sliceIntoChunks(ready, 10);
    if (chunks.length) await sending(() => askCloud(() => send(chunks)));
    if (!left.length) singles.fill();
    if (!left.length) await finish();
  }

  async function finish() {
    refused.push(...(await singles.judge()));
    const isOver = await giveUp(refused).catch(failure => {
      logFailure('Cannot give up refused records: ', failure);
      return false;
    });
    if (download) await download();
    else if (isOver) await downloadRecords();
  }

  async function send(chunks: Unsent[][]) {
    const calls = chunks.map(chunk => callData(IntegrationName.CREATE_UPDATE_BO, chunk.map(toEntry)));
    const call = () => SyncManager.callIntegrations(calls, syncNewAssignments);
    await store.dispatch.orders.renewNote();
    const responses = await (syncNewAssignments ? restoreWorkAfter(call) : call());
    const accepted = chunks.flatMap((chunk, index) => take(chunk, responses[index])).map(toVersion);
    upload.accepted.push(...accepted);
    upload.hasSent ||= accepted.length > 0;
    await addAccepted(accepted);
  }

  /** Answers which records of a call the cloud has accepted. */
  function take(chunk: Unsent[], response?: CallIntegrationResponse): Unsent[] {
    try {
      checkChange(readResponse(response));
      return chunk;
    } catch (failure) {
      if (isSessionRefused(failure)) throw failure;
      const named = findRefused(chunk, failure);
      if (!named.length && isAboutRecords(failure)) {
        logFailure('The cloud has refused a whole call: ', failure);
        const [first, ...others] = chunk as [Unsent];
        if (others.length) singles.add(chunk.map(toVersion));
        else if (!first.isAgain) singles.suspect(toRefused(first, reasonOf(failure)), failure);
        return [];
      }
      fail(failure, named.length > 0);
      refused.push(...named);
      return named.length ? chunk.filter(record => !named.some(no => isSame(no, record))) : [];
    }
  }

  try {
    do await inTurn(sendPiece);
    while (left.length);
  } catch (failure) {
    if (isSessionRefused(failure)) throw failure;
    fail(failure);
    // The next download can tell the reason of the others.
    refused = refused.filter(({ isOver }) => !isOver);
  }
  upload.hasOver = await tellRefused(refused, upload.accepted).catch(failure => {
    logFailure('Cannot tell what was refused: ', failure);
    return false;
  });
  return upload;
}

/** A record as it travels. */
const toEntry = ({ poolname, key, data }: Unsent) => ({ key, poolname, data });
const toVersion = ({ poolname, key, stamp, owner }: Unsent): Version => ({ poolname, key, stamp, owner });

const isSame = (one: Pick<Version, 'poolname' | 'key'>, other: Version) =>
  one.poolname === other.poolname && one.key === other.key;

/** The records that the cloud has refused while it accepted the others of the call. */
function findRefused(chunk: Unsent[], failure: unknown): Refused[] {
  if (!(failure instanceof IntegrationError)) return [];
  const refused = namedRefused(failure.data);
  return chunk.flatMap(entry => {
    const no = refused.find(other => isSame(other, entry));
    if (!no) return [];
    const known = toRefused(entry, no.message || failure.message);
    return { ...known, isOver: Boolean(no.isOver) || known.isOver };
  });
}

/** Why the cloud has refused something, as the user hears it. */
export const reasonOf = ({ message }: IntegrationError) =>
  message === NO_REASON ? getGlobalT()('screens:Error.description') : message;

function toRefused(entry: Unsent, reason: string): Refused {
  // Pictures are large.
  const { Data, ...record } = JSON.parse(entry.data);
  return { ...toVersion(entry), record, isOver: isHidden(entry, record), reason };
}

/** No screen shows a deleted record, nor the refused edit of an order, which is a copy of it under a key of its own. */
const isHidden = ({ poolname, key }: Version, record: RecordOf<'WorkOrder'>) =>
  isDeleted(record) || (poolname === 'WorkOrder' && key !== record.OrderId);

/**
 * Whether the cloud has accepted the present version of each record that the device wrote in the pool. Rejects if the
 * pool can't be read.
 */
export async function isUploaded(pool: PoolName, { accepted }: Upload): Promise<boolean> {
  if (!isSoftDeleted(pool)) return true;
  const written = await findWritten(pool);
  return written.every(version =>
    accepted.some(sent => isSame(sent, version) && sent.stamp === version.stamp),
  );
}
