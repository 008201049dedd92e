import { createCachedSelector } from '~/core/cachedSelector';
import { CheckListBlobType, CheckListStatus } from '~/schema';
import { findAssetText } from '../assets/assetsText';
import { selectOrderTaskChecklist } from '../orders/tasks';
import { selectLoaded } from './checklist';
import { selectRecords } from './checklistData';
import type { NormalizedChecklist } from './document';
import { type ChecklistOwner, joinAnswers } from './joinAnswers';
import { type ChecklistAnswers, isDone, validateBeforeSubmit } from './rules';

/** A checklist for a task or an asset. One that is given to two of them is listed twice. */
export interface ListedChecklist {
  key: string;
  owner: ChecklistOwner;
  /** The title of the task or the asset. */
  ownerTitle: string;
  checklist: NormalizedChecklist;
  answers: ChecklistAnswers;
  status: CheckListStatus;
  isDone: boolean;
}

/** The checklists for the order's assets, and then those for its tasks. With an id only those for this asset. */
export const selectChecklists = createCachedSelector(
  (state, assetId: string = '') => [
    selectLoaded(state),
    selectOrderTaskChecklist(state),
    selectRecords(state),
    state.app.user.Email,
    assetId,
    state.tasks.byId,
    state.assets.byId,
    state.assetsText,
  ],
  (loaded, ofTasks, records = [], user = '', wanted, tasks, assets, texts): ListedChecklist[] => {
    if (!loaded) return [];
    const getTitle = ({ taskId = '', assetId = '' }: ChecklistOwner) =>
      (taskId ? tasks[taskId]?.Title : findAssetText(texts, assetId).Title || assets[assetId]?.Title) ?? '';
    const forAssets = Object.entries(loaded.ofAssets).flatMap(([assetId, ids]) =>
      ids.map(checklistId => ({ type: CheckListBlobType.ASSET_CHECKLIST, checklistId, assetId })),
    );
    const forTasks = ofTasks.map(({ TaskId, CheckListId }) => ({
      type: CheckListBlobType.CHECKLIST,
      checklistId: CheckListId,
      taskId: TaskId,
    }));
    const owners: ChecklistOwner[] = wanted
      ? forAssets.filter(({ assetId }) => assetId === wanted)
      : [...forAssets, ...forTasks];
    return owners.flatMap(owner => {
      const checklist = loaded.byId[owner.checklistId];
      if (!checklist) return [];
      const { answers = {} } = joinAnswers(records, owner, user) ?? {};
      // Somebody may have cleared all answers.
      const isOpen = !Object.keys(answers).length;
      const status = isOpen ? CheckListStatus.OPEN : validateBeforeSubmit(checklist, answers).Status;
      const key = Object.values(owner).join(' ');
      const entry = { key, owner, ownerTitle: getTitle(owner), checklist, answers };
      return { ...entry, status, isDone: isDone(status) };
    });
  },
);
