import { Api, upToDate, whereIn } from '~/core/api';
import { latestOnly } from '~/core/async';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel, type RootState, store } from '~/core/store';
import { type RecordOf, SMARTFORM_TYPES, SmartFormStates } from '~/schema';
import { selectAsset } from '../assets/assets';
import { selectOrder } from '../orders/orders';
import { selectCurrentTasks } from '../orders/tasks';
import { type Definitions, readSmartForm, type SmartForm } from './definition';
import { evaluate, readAnswers } from './evaluate';

type SmartFormData = RecordOf<'SmartFormData'>;

/** A smart form for a task or an asset. One that is given to two of them has two entries. */
export interface SmartFormEntry {
  /** The key of the record with the answers. */
  SmartFormDataId: string;
  SmartFormId: string;
  /** Where the order lists the form. */
  Type: SMARTFORM_TYPES;
  /** One of the two is empty. */
  TaskId: string;
  AssetId: string;
  /** The entry in the order's list of assets, if the asset is in it. */
  AssetListId: string;
}

interface State {
  /** The order to which all of this belongs. */
  orderId: string;
  entries: SmartFormEntry[];
  /** The forms that must be answered before the end of the work. */
  requiredIds: string[];
  forms: Record<string, RecordOf<'SmartForm'>>;
  definitions: Definitions;
  data: Record<string, SmartFormData>;
  /** The entry that is open. */
  selectedId: string;
}

const initialState: State = {
  orderId: '',
  entries: [],
  requiredIds: [],
  forms: {},
  definitions: { sections: {}, questions: {}, evaluationTypes: {} },
  data: {},
  selectedId: '',
};

/** The smart forms of the open order, and their answers. */
export const smartForm = createModel({
  state: initialState,

  reducers: {
    setSmartForms: (state, loaded: Omit<State, 'selectedId'>) => ({ ...state, ...loaded }),
    addSmartFormData: (state, record: SmartFormData) =>
      record.OrderId === state.orderId
        ? { ...state, data: { ...state.data, [record.SmartFormDataId ?? '']: record } }
        : state,
    setSelected: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    /** Loads the smart forms of the selected order. If a read fails, what was loaded before stays. */
    async getOrderSmartForm(_: undefined, state): Promise<void> {
      const { OrderId: orderId = '' } = selectOrder(state);
      const isLatest = startLoad();
      const { entries, requiredIds } = await findEntries(state, orderId);
      const ids = distinct(entries.map(({ SmartFormId }) => SmartFormId));
      const ofForms = whereIn('SmartFormId', ids);
      const ofOrder = { selection: 'OrderId = ?', selectionArgs: [orderId] };
      const [forms, sections, questions, evaluationTypes, data] = await upToDate(['SmartFormData'], () =>
        Promise.all([
          Api.getOrThrow('SmartForm', ofForms),
          Api.getOrThrow('SmartFormSection', ofForms),
          Api.getOrThrow('SmartFormQuestion', ofForms),
          Api.getOrThrow('EvaluationType'),
          Api.getOrThrow('SmartFormData', ofOrder),
        ]),
      );
      if (!isLatest()) return;
      dispatch.smartForm.setSmartForms({
        orderId,
        // A form without a definition can't be answered, so it mustn't hold the work up.
        entries: entries.filter(({ SmartFormId }) => forms.has(SmartFormId)),
        requiredIds: requiredIds.filter(id => forms.has(id)),
        forms: Object.fromEntries(forms),
        definitions: {
          sections: Object.fromEntries(sections),
          questions: Object.fromEntries(questions),
          evaluationTypes: Object.fromEntries(evaluationTypes),
        },
        data: Object.fromEntries(data),
      });
    },
  }),
});

const startLoad = latestOnly();

const { SMARTFORM, WORK_PERMIT, WORK_COMPLETE } = SMARTFORM_TYPES;

/** The forms of the user's tasks come first, and then those of the assets. */
async function findEntries(state: RootState, orderId: string) {
  const { AssetList = [], AssetId: ownId, AssetLocationId } = selectOrder(state);
  const entriesOf = (
    Type: SMARTFORM_TYPES,
    owner: { TaskId?: string; AssetId?: string; AssetListId?: string },
    ids: string[],
  ) =>
    distinct(ids).map((SmartFormId): SmartFormEntry => {
      const { TaskId = '', AssetId = '', AssetListId = '' } = owner;
      const SmartFormDataId = [orderId, TaskId || AssetId, SmartFormId].join('~');
      return { SmartFormDataId, SmartFormId, Type, TaskId, AssetId, AssetListId };
    });

  const tasks = selectCurrentTasks(state);
  const ofTasks = tasks.flatMap(
    ({ TaskId, SmartFormIds, RequiredSmartFormIds, WorkPermitSmartFormIds, WorkCompleteSmartFormIds }) => [
      ...entriesOf(SMARTFORM, { TaskId }, [...(SmartFormIds ?? []), ...(RequiredSmartFormIds ?? [])]),
      ...entriesOf(WORK_PERMIT, { TaskId }, WorkPermitSmartFormIds ?? []),
      ...entriesOf(WORK_COMPLETE, { TaskId }, WorkCompleteSmartFormIds ?? []),
    ],
  );

  /** The forms by asset. What the order's own assets say comes before what the list says. */
  const ofAssets = new Map<string, string[]>();
  for (const { AssetId = '', SmartFormIds } of AssetList ?? [])
    if (SmartFormIds?.length) ofAssets.set(AssetId, SmartFormIds);
  for (const id of distinct([ownId, AssetLocationId])) {
    const { SmartFormIds } = selectAsset(state, id) ?? (await Api.getOrThrow('Asset', id)) ?? {};
    if (SmartFormIds?.length) ofAssets.set(id, SmartFormIds);
  }
  const listIdOf = (id: string) => AssetList?.find(({ AssetId }) => AssetId === id)?.AssetListId;
  return {
    entries: [
      ...ofTasks,
      ...[...ofAssets].flatMap(([AssetId, ids]) =>
        entriesOf(SMARTFORM, { AssetId, AssetListId: listIdOf(AssetId) }, ids),
      ),
    ],
    requiredIds: distinct(tasks.flatMap(({ RequiredSmartFormIds }) => RequiredSmartFormIds ?? [])),
  };
}

/** What was loaded for the selected order. Undefined until then. */
export const selectLoaded = ({ smartForm, orders }: RootState): State | undefined =>
  smartForm.orderId === orders.selectedId ? smartForm : undefined;

/** The smart forms of the order, or only those of one asset. */
export const selectSmartForms = createCachedSelector(
  (state, assetId: string = '', type: SMARTFORM_TYPES = SMARTFORM) => [
    selectLoaded(state)?.entries,
    assetId,
    type,
  ],
  (entries = [], assetId, type) =>
    entries.filter(entry => entry.Type === type && (!assetId || entry.AssetId === assetId)),
);

export const selectEntry = (state: RootState, id: string, type?: SMARTFORM_TYPES) =>
  selectSmartForms(state, '', type).find(({ SmartFormDataId }) => SmartFormDataId === id);

/** The record with the answers of an entry, if there are any. */
export const selectSmartFormData = (state: RootState, id: string): SmartFormData | undefined =>
  selectLoaded(state)?.data[id];

export const selectSmartFormStatus = (state: RootState, id: string): SmartFormStates =>
  (selectSmartFormData(state, id)?.Status as SmartFormStates | undefined) ?? SmartFormStates.OPEN;

/** Whether a form counts as finished where it isn't a gate, which wants it submitted. */
export const isFinished = (status?: string) =>
  status === SmartFormStates.COMPLETED || status === SmartFormStates.DONE;

/** The forms of a gate that aren't submitted yet. */
export const selectUnfinishedSmartForms = (state: RootState, type: SMARTFORM_TYPES) =>
  selectSmartForms(state, '', type).filter(
    ({ SmartFormDataId }) => selectSmartFormStatus(state, SmartFormDataId) !== SmartFormStates.COMPLETED,
  );

/** Whether the list of a gate lets the user go on. It also does with forms that the office has rated as failed. */
export const selectIsPassed = (state: RootState, type: SMARTFORM_TYPES) =>
  Boolean(selectLoaded(state)) &&
  selectSmartForms(state, '', type).every(({ SmartFormDataId }) =>
    passed.includes(selectSmartFormStatus(state, SmartFormDataId)),
  );

const passed: string[] = [
  SmartFormStates.COMPLETED,
  SmartFormStates.COMPLETED_WITH_ERRORS,
  SmartFormStates.FAILED,
];

/** A form with its sections and questions, in the user's language. */
export const selectDefinition = createCachedSelector(
  (state, id: string) => [id, state.smartForm.forms[id], state.smartForm.definitions],
  (id, form, definitions): SmartForm => readSmartForm({ SmartFormId: id, ...form }, definitions),
);

/** How far the stored answers of an entry are. */
export const selectProgress = createCachedSelector(
  (state, { SmartFormId, SmartFormDataId }: SmartFormEntry) => [
    selectDefinition(state, SmartFormId),
    selectSmartFormData(state, SmartFormDataId),
  ],
  (form, record) => evaluate(form, readAnswers(record ?? {})),
);

/** Loads the forms if the selected order's aren't there, as after a failed load. */
export async function ensureLoaded(): Promise<void> {
  if (!selectLoaded(store.getState())) await store.dispatch.smartForm.getOrderSmartForm();
}
