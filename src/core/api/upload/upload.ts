import { perSession, SyncManager } from '~/platform';
import { hasPictures, IntegrationName, isSoftDeleted, type PoolName, RelevantPoolNamesArray } from '~/schema';
import { isLeaving } from '../../account';
import { inTurns } from '../../async';
import { askCloud, callData, isSessionRefused } from '../../integration';
import { logFailure } from '../../log';
import { isOnline } from '../../network';
import { store } from '../../store';
import { downloadRecords, restoreWorkAfter } from '../../sync/download';
import { toRecordId } from '../places';
import { addAccepted, readAccepted } from './accepted';
import { readAnswer, toRefused, toVersion } from './answer';
import { noteLearned, readLearned } from './learned';
import { planUpload } from './plan';
import { giveUp, type Refused, readRefusals, tellRefused } from './refused';
import { findWritten, readPiece, type Unsent, type Version, withoutEmptyMessages } from './unsent';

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

/**
 * What the cloud refuses without naming it, by pool and key. It takes some uploads to find all that belongs to a closed order. So the
 * user hears of it all at once, after the last upload of a sync.
 */
const unnamed = perSession(() => new Map<string, Refused>());

/** Waits until the cloud has answered for the piece that is being sent. If there is none, this resolves at once. */
export const untilPieceIsSent = () => sending(async () => undefined);

/**
 * Sends the records that the device has written, ten to a call. `planUpload` decides which ones travel together, since the cloud may
 * refuse some of them, or be in trouble. Records that it refuses are sent again, unless that is for good: then the
 * upload after the one that has told the user gives them up. `download` runs after the last piece and before anything else is sent.
 * It also runs with `syncNewAssignments`, since the host doesn't tell whether its own download has worked. Otherwise there is only a
 * download if something was refused for good: it can bring the reason, which the user then hears first. Rejects only when the cloud
 * refuses the session.
 */
export async function uploadRecords(
  pools: readonly PoolName[] = RelevantPoolNamesArray,
  syncNewAssignments = false,
  download = syncNewAssignments ? downloadRecords : undefined,
  isWatched = false,
): Promise<Upload> {
  const upload: Upload = { worked: true, isAnswered: true, accepted: [], hasSent: false, hasOver: false };
  let refused: Refused[] = [];
  const miss = (isAnswered = false) => {
    upload.worked = false;
    upload.isAnswered &&= isAnswered;
  };
  const fail = (failure: unknown) => {
    miss();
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
  const unsent = written.filter(version => !isAccepted(version));
  // Orders, or the user, wait for an upload without pictures.
  const withPictures = pools.some(hasPictures);
  const plan = planUpload(unsent, await readLearned(pools, unsent), withPictures, isWatched);

  /** What the user hears of now. */
  function takeNews(): Refused[] {
    const waiting = unnamed();
    for (const entry of refused) if (entry.isUnnamed) waiting.set(toRecordId(entry), entry);
    for (const version of upload.accepted) waiting.delete(toRecordId(version));
    const news = refused.filter(({ isUnnamed }) => !isUnnamed);
    // After an upload that has sent something, a sync goes on with another one.
    if (!withPictures || upload.hasSent) return news;
    news.push(...waiting.values());
    waiting.clear();
    return news;
  }

  /** Answers whether it was the last one. */
  async function sendPiece(): Promise<boolean> {
    const { piece, gone } = await readPiece(plan.next());
    // Another upload may have sent some of them meanwhile.
    const arrived = piece.filter(isAccepted);
    upload.accepted.push(...arrived.map(toVersion));
    const left = piece.filter(record => !isAccepted(record));
    const found = plan.toCalls(left).map(call => withoutEmptyMessages(call, isAccepted));
    const calls = (await Promise.all(found)).filter(call => call.length);
    const ready = calls.flat();
    if (ready.length < left.length) miss();
    plan.drop([...gone, ...piece.filter(record => !ready.includes(record))]);
    if (ready.length) await sending(() => askCloud(() => send(calls)));
    if (plan.next().length) return false;
    await finish();
    return true;
  }

  async function send(calls: Unsent[][]) {
    const records = calls.flat();
    const asked = calls.map(sent => callData(IntegrationName.CREATE_UPDATE_BO, sent.map(toEntry)));
    const call = () => SyncManager.callIntegrations(asked, syncNewAssignments);
    await store.dispatch.orders.renewNote();
    const start = Date.now();
    const responses = await (syncNewAssignments ? restoreWorkAfter(call) : call()).catch(failure => {
      if (isSessionRefused(failure) || !plan.lose(records, Date.now() - start)) throw failure;
      logFailure('The cloud has not answered: ', failure);
    });
    // A gateway can take so long that the phone ends the app meanwhile.
    if (!responses) return noteLearned();
    const answers = calls.map((sent, index) => readAnswer(sent, responses[index]));
    const accepted = answers.flatMap(answer => answer.accepted).map(toVersion);
    upload.accepted.push(...accepted);
    upload.hasSent ||= accepted.length > 0;
    // If the app is closed now, the pictures of an order that is open again still go with the next upload.
    if (plan.accept(accepted)) await noteLearned();
    plan.add(await addAccepted(accepted));

    const named = answers.flatMap(answer => answer.refused);
    if (named.length) miss(true);
    for (const entry of named) logFailure(`The cloud has refused ${toRecordId(entry)}: `, entry.reason);
    refused.push(...named);
    plan.refuse(named, isLeaving());

    const failed = answers.filter(answer => answer.failure);
    const failures = failed.flatMap(answer => answer.failure ?? []);
    const [failure] = failures;
    if (!failure) return;
    logFailure('The cloud has refused a whole call: ', failure);
    // A gateway refuses all calls of a request at once, whatever they contain.
    const isWhole = failed.length === answers.length;
    const pieces = isWhole ? [records] : failed.map(({ sent }) => sent);
    plan.fail(pieces, failure, Date.now() - start, isWhole, failures);
    await noteLearned();
  }

  async function judge() {
    const verdict = plan.judge(await readRefusals(), isLeaving());
    miss(verdict.isAnswered);
    refused.push(...verdict.refused);
    // One by one, since pictures are large.
    for (const { version, reason } of verdict.untried)
      for (const entry of (await readPiece([version])).piece)
        refused.push({ ...toRefused(entry, reason), isUnnamed: true, isOver: false });
  }

  async function finish() {
    if (!plan.isEmpty()) await judge();
    const isOver = await giveUp(refused).catch(failure => {
      logFailure('Cannot give up refused records: ', failure);
      return false;
    });
    if (download) await download();
    else if (isOver) await downloadRecords();
  }

  try {
    while (!(await inTurn(sendPiece)));
  } catch (failure) {
    if (isSessionRefused(failure)) throw failure;
    fail(failure);
    // The next download can tell the reason of the others.
    refused = refused.filter(({ isOver }) => !isOver);
  }
  await noteLearned();
  upload.hasOver = await tellRefused(takeNews(), upload.accepted).catch(failure => {
    logFailure('Cannot tell what was refused: ', failure);
    return false;
  });
  return upload;
}

/** A record as it travels. */
const toEntry = ({ poolname, key, data }: Unsent) => ({ key, poolname, data });

/**
 * Whether the cloud has accepted the present version of each record that the device wrote in the pool. Rejects if the
 * pool can't be read.
 */
export async function isUploaded(pool: PoolName, { accepted }: Upload): Promise<boolean> {
  if (!isSoftDeleted(pool)) return true;
  const written = await findWritten(pool);
  return written.every(version =>
    accepted.some(sent => toRecordId(sent) === toRecordId(version) && sent.stamp === version.stamp),
  );
}
