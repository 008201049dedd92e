import type { Middleware } from '@reduxjs/toolkit';
import { mapValues } from '../helpers/lists';
import { type Action, createModel } from './model';

/** The effects that have a busy flag, by their models. One that a screen asks for gets its name here. */
const watched = {
  address: ['getAddress'],
  app: ['syncApp', 'syncAppData', 'logoutUser', 'refillPools', 'restart'],
  assetModel: ['getAssetModelData'],
  assets: ['findLocation', 'getAssetByIdAndType', 'getWorkAssets'],
  attachments: ['getAttachments'],
  businessPartner: ['getBusinessPartnersWithRoles'],
  checklist: ['addChecklist', 'getChecklists'],
  checklistData: ['addStagedChecklistData'],
  comments: ['getComments', 'syncTicketComments'],
  followUpTask: ['getFollowUpTasks'],
  measuringDocuments: ['addMeasuringDocuments'],
  notificationMessages: ['confirmMessage'],
  orders: ['createWorkOrder', 'editOrder'],
  productConfirmations: ['addStagedProductConfirmations', 'getProductConfirmations'],
  products: ['searchProducts'],
  roleAssignment: ['getRoleAssignment'],
  signature: ['generateServiceReport', 'submitServiceReport'],
  smartForm: ['getOrderSmartForm'],
  status: ['changeStatus', 'storeStatus'],
  tasks: ['createTaskForOrder'],
  teamBacklog: ['checkAndAddBacklogAssignment', 'deleteBacklogAssignment', 'getBacklog', 'getBacklogDetails'],
  timeConfirmations: ['addTimeConfirmation', 'getTimeConfirmations'],
  times: ['releaseTimes'],
  tools: ['getAllTools', 'getTools'],
  workOrderAttachments: ['getWorkOrderAttachments'],
} as const;

type Watched = typeof watched;

/** One call of an effect: its action, less the payload. */
interface Run {
  type: string;
}

export interface BusyFlags {
  /** Whether any of the effects runs. */
  global: boolean;
  models: { [Model in keyof Watched]: boolean };
  effects: { [Model in keyof Watched]: { [Effect in Watched[Model][number]]: boolean } };
  running: readonly Run[];
}

function toFlags(running: readonly Run[]): BusyFlags {
  const isBusy = (type: string) => running.some(run => run.type === type);
  const effects = mapValues(watched, (names, model) =>
    Object.fromEntries(names.map(name => [name, isBusy(`${model}/${name}`)])),
  ) as BusyFlags['effects'];
  const models = mapValues(effects, flags => Object.values(flags).some(Boolean));
  return { running, global: running.length > 0, models, effects };
}

/**
 * Which effects are running now. As every model, this one starts afresh at a logout: an effect of the ended session may
 * never end, and if it does, that no longer counts.
 */
export const loading = createModel({
  state: toFlags([]),

  reducers: {
    begin: ({ running }, run: Run) => toFlags([...running, run]),
    end: (state, run: Run) =>
      state.running.includes(run) ? toFlags(state.running.filter(other => other !== run)) : state,
  },
});

const watchedTypes = new Set(
  Object.entries(watched).flatMap(([model, names]) => names.map(name => `${model}/${name}`)),
);

/** Keeps the flags of an effect on while it runs. */
export const flagEffects: Middleware =
  ({ dispatch }) =>
  next =>
  action => {
    const { type } = action as Action;
    if (!watchedTypes.has(type)) return next(action);
    const payload: Run = { type };
    dispatch({ type: 'loading/begin', payload });
    return (next(action) as Promise<unknown>).finally(() => dispatch({ type: 'loading/end', payload }));
  };
