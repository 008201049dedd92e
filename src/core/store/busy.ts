import type { Middleware } from '@reduxjs/toolkit';
import { mapValues } from '../helpers/lists';
import { type Action, createModel, type EffectLists } from './model';

/** The effects that have a busy flag, by model. Add an effect here when a screen needs its flag. */
const watched = {
  address: ['getAddress'],
  app: ['syncApp', 'syncAppData', 'sendRecords', 'bringPictures', 'logoutUser', 'refillPools', 'restart'],
  assetModel: ['getAssetModelData'],
  assets: ['findLocation', 'getAssetByIdAndType', 'getWorkAssets'],
  attachments: ['getAttachments'],
  businessPartner: ['getBusinessPartnersWithRoles'],
  checklist: ['getChecklists'],
  comments: ['getComments'],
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
  ticket: ['getOriginTickets'],
  timeConfirmations: ['addTimeConfirmation', 'getTimeConfirmations'],
  times: ['releaseTimes'],
  tools: ['getAllTools', 'getTools'],
  workOrderAttachments: ['getWorkOrderAttachments'],
} as const satisfies EffectLists;

type Watched = typeof watched;

/** A running call of an effect. The number tells it from others of the same effect. */
interface Run {
  type: string;
  number: number;
}

export interface BusyFlags {
  /** Whether any of these effects is running. */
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
 * Tells which effects are running. Like all models, this one is reset at a logout. An effect of the ended session may
 * never end, and if it does, it is ignored.
 */
export const loading = createModel({
  state: toFlags([]),

  reducers: {
    begin: ({ running }, run: Run) => toFlags([...running, run]),
    end: (state, run: Run) => toFlags(state.running.filter(({ number }) => number !== run.number)),
  },
});

const watchedTypes = new Set(
  Object.entries(watched).flatMap(([model, names]) => names.map(name => `${model}/${name}`)),
);

let runs = 0;

/** Sets the flags of an effect while it runs. */
export const flagEffects: Middleware =
  ({ dispatch }) =>
  next =>
  action => {
    const { type } = action as Action;
    if (!watchedTypes.has(type)) return next(action);
    const payload: Run = { type, number: ++runs };
    dispatch({ type: 'loading/begin', payload });
    return (next(action) as Promise<unknown>).finally(() => dispatch({ type: 'loading/end', payload }));
  };
