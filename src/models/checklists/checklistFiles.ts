import { Api } from '~/core/api';
import { downloadBeside, oneByOne } from '~/core/blobs';
import { logFailure } from '~/core/log';
import { readTextFile } from '~/device/files';
import { SyncManager } from '~/platform';
import type { RecordOf } from '~/schema';
import { mutateChecklistBlob, type NormalizedChecklist } from './document';

/** The host has these files without a path. */
const keyOf = (filename: string) => ({ containername: 'CheckList', filename, path: '' });

/** Reads the questions of a checklist. Undefined if the device doesn't have them, or if there is nothing to answer. */
export async function readChecklist(
  id: string,
  record: RecordOf<'CheckList'>,
): Promise<NormalizedChecklist | undefined> {
  try {
    const blob = await Api.getBlob(keyOf(id), false);
    if (!blob?.dataPath) return undefined;
    const checklist = mutateChecklistBlob(id, JSON.parse((await readTextFile(blob.dataPath)) ?? ''), record);
    return checklist.sections.some(({ questions }) => questions.length) ? checklist : undefined;
  } catch (failure) {
    logFailure(`Cannot read the checklist ${id}: `, failure);
    return undefined;
  }
}

const hasDocument = (id: string) =>
  Api.getBlob(keyOf(id), false).then(
    blob => Boolean(blob),
    () => false,
  );

/** Downloads the questions of checklists in advance. */
export const bringDocuments = oneByOne(hasDocument, id => downloadBeside(keyOf(id)));

/** Downloads the questions of a checklist. A failure is only logged, so that others can follow. */
export const downloadDocument = (id: string, isAwaited: boolean) =>
  (isAwaited ? SyncManager.downloadBlob(keyOf(id), false) : downloadBeside(keyOf(id))).catch(failure =>
    logFailure(`Cannot download the checklist ${id}: `, failure),
  );
