import { Api } from '~/core/api';
import { latestOnly } from '~/core/async';
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { report } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { selectCurrentTasks } from '../orders/tasks';
import { selectChecklistsByType, selectLoaded } from './checklist';
import type { NormalizedChecklist } from './document';
import { type ChecklistOwner, joinAnswers } from './joinAnswers';
import { type ChecklistAnswers, isPassed } from './rules';
import { deleteAnswers, type GivenAnswers, storeAnswers } from './storeAnswers';

type CheckListData = RecordOf<'CheckListData'>;

interface State {
  /** The order to which the answers belong. */
  orderId: string;
  byId: Record<string, CheckListData>;
}

const initialState: State = { orderId: '', byId: {} };

/** The answers to the checklists of the open order. */
export const checklistData = createModel({
  state: initialState,

  reducers: {
    setChecklistData: (_, loaded: State) => loaded,
    addChecklistData: (state, record: CheckListData) =>
      record.OrderId === state.orderId
        ? { ...state, byId: { ...state.byId, [record.CheckListDataId ?? '']: record } }
        : state,
    dropChecklistData(state, id: string) {
      const { [id]: _dropped, ...byId } = state.byId;
      return { ...state, byId };
    },
  },

  effects: dispatch => ({
    async getChecklistData(_: undefined, { orders }): Promise<void> {
      const orderId = orders.selectedId;
      const isLatest = startLoad();
      const found = await Api.get('CheckListData', { selection: 'OrderId = ?', selectionArgs: [orderId] });
      if (found && isLatest())
        dispatch.checklistData.setChecklistData({ orderId, byId: Object.fromEntries(found) });
    },

    /** Stores the user's changes to the answers of a checklist. */
    async saveAnswers(given: GivenAnswers, state): Promise<void> {
      await storeAnswers(given, state);
      report('info', 'notifications:checklist.saved');
    },
    /** Deletes the form of a part. */
    async deleteChecklist(id: string): Promise<void> {
      await deleteAnswers(id);
      report('info', 'notifications:checklist.deleted');
    },
  }),
});

const startLoad = latestOnly();

export const selectRecords = createCachedSelector(
  ({ checklistData, orders }) => [checklistData.orderId === orders.selectedId && checklistData.byId],
  byId => (byId ? Object.values(byId) : undefined),
);

/** Whether the checklists of the selected order and their answers are loaded. */
export const selectHasChecklists = (state: RootState) => Boolean(selectLoaded(state) && selectRecords(state));

/** The answers of all users to a checklist of this owner. Undefined if there are none. */
export const selectJoinedAnswers = createCachedSelector(
  (state, { type, checklistId, taskId, assetId, productId }: ChecklistOwner) => [
    selectRecords(state),
    state.app.user.Email,
    type,
    checklistId,
    taskId,
    assetId,
    productId,
  ],
  (records = [], user = '', type, checklistId, taskId, assetId, productId) =>
    joinAnswers(records, { type, checklistId, taskId, assetId, productId }, user),
);

export const selectChecklistAnswers = (state: RootState, owner: ChecklistOwner): ChecklistAnswers =>
  selectJoinedAnswers(state, owner)?.answers ?? emptyRecord;

const selectIsPassed = createCachedSelector(
  (_state, checklist: NormalizedChecklist, answers: ChecklistAnswers) => [checklist, answers],
  (checklist, answers) => isPassed(checklist, answers),
);

/**
 * Whether the user has given a permit. One whose questions aren't on the device holds the work, one without a record
 * doesn't.
 */
function isPermitFinished(state: RootState, checklistId: string): boolean {
  const loaded = selectLoaded(state);
  if (!loaded || !selectRecords(state) || loaded.missing.includes(checklistId)) return false;
  const checklist = loaded.byId[checklistId];
  const answers = () => selectChecklistAnswers(state, { type: 'WORK_PERMIT', checklistId });
  return !checklist || selectIsPassed(state, checklist, answers());
}

/** The work permits of the selected assignment that aren't complete yet. The work can't start before they are. */
export const selectUnfinishedWorkOrderTaskPermitIds = createCachedSelector(
  state =>
    distinct(selectCurrentTasks(state).flatMap(task => task.WorkPermitCheckListIds ?? [])).filter(
      id => !isPermitFinished(state, id),
    ),
  (...ids) => ids,
);

/** The checklists that the user must complete before the work can end, also while their questions are missing. */
export const selectCompletionChecklistIds = createCachedSelector(
  state => [
    selectCurrentTasks(state),
    selectLoaded(state)?.missing,
    selectChecklistsByType(state, 'WORK_COMPLETE'),
  ],
  (tasks, missing, loaded) => {
    const wanted = tasks.flatMap(({ WorkCompleteCheckListIds }) => WorkCompleteCheckListIds ?? []);
    return distinct([
      ...loaded.map(({ id }) => id),
      ...wanted.filter(id => !missing || missing.includes(id)),
    ]);
  },
);
