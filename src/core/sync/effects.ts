/*
 * Brings the store up to date in a fixed order and ends the session. `syncAppData` puts the
 * smaller sync effects together, and each of them starts the loads of single models. `inOrder`
 * runs steps that build on each other and stops when nobody is signed in; `together` runs loads
 * side by side. Both carry on after a failure and throw the first one at the end, so one broken
 * load doesn't keep the others from the store.
 */
import { getLocaleOverrides } from '~/i18n';
import type { RecordOf } from '~/schema';
import { oneAtATime, until } from '../async';
import { Integration } from '../integration';
import { logFailure } from '../log';
import { isOnline } from '../network';
import { type Dispatch, persistor, store } from '../store';
import { forgetCredentials } from '../storedLogin';
import { Sync } from './sync';
import { handOverWork } from './work';

/** What a reload brings from the pools into the store. */
export const ESync = {
  /** Everything. */
  FULL: 'FULL',
  /** The orders and what hangs on them. */
  ORDER: 'ORDER',
} as const;
/**
 * Has the name of the object above, so `ESync.ORDER` is a value and `ESync` the type of both
 * scopes. The plain string 'ORDER' fits as well.
 */
export type ESync = (typeof ESync)[keyof typeof ESync];

/**
 * The effects of the model `app` that sync, reload the store from the pools and log out. Loads of models that are
 * not registered are passed over.
 */
export const syncEffects = (dispatch: Dispatch) => {
  // Models answer 'app/reset' by returning to their initial state, unless they handle it
  // themselves.
  const emptyStore = () => {
    dispatch.app.reset();
    dispatch.orders.reset();
  };

  // Unsent work is put aside before the store is emptied. If that fails, it is only logged, and
  // the logout goes on.
  const endSession = oneAtATime(async () => {
    await handOverWork().catch(cause => logFailure('Cannot keep unsent work aside: ', cause));
    await forgetCredentials();
    emptyStore();
    // The flush also tells a restore that is still running to stop, which could otherwise bring
    // back slices of the ended session. The purge comes last, since the flush may write a copy
    // again.
    await persistor.flush();
    await persistor.purge();
  });

  return {
    async syncApp(): Promise<void> {
      await getLocaleOverrides(fetchTexts);
      await Sync.full();
    },

    async syncAppData(scope: ESync): Promise<void> {
      const { app, appError, pools, orders, time, extensionField, mobileAssetConfiguration } = dispatch;
      // The steps are functions, so nothing starts before `inOrder` reaches it. 'ORDER' puts just
      // `syncOrders` between `getPools` and `syncTime`, while 'FULL' first empties the orders and
      // then loads users, messages and settings before types, orders and assets.
      const scopes = {
        FULL: [
          () => orders.reset(),
          () => app.syncUsers(),
          () => app.syncMessages(),
          () => app.syncSettings(),
          () => together(app.syncTypes(), app.syncOrders(), app.syncAssets()),
        ],
        ORDER: [() => app.syncOrders()],
      };
      try {
        await inOrder(
          () => app.getSourcePath(),
          () => appError.resetError(),
          () => pools.getPools(),
          ...(scopes[scope] ?? []),
          () => time.syncTime(),
          () => extensionField.getFilterExtensionFieldList(),
          () => mobileAssetConfiguration?.getMobileAssetConfiguration(),
        );
      } finally {
        // Loads that were under way at a logout came in after it.
        if (!isSignedIn()) emptyStore();
      }
    },

    async syncUsers(): Promise<void> {
      // Read before `getUser` loads the user again, so that all steps below mean the same address.
      const { Email = '' } = store.getState().app.user;
      await inOrder(
        () => dispatch.app.getUser(Email),
        () => handOverWork(Email),
        async () => {
          // Offline nobody can say whether the user is still active, so the session goes on.
          if (!(await isOnline())) return;
          const { Settings } = await Integration.call<RecordOf<'User'>>('read-user-mobile', {
            key: Email,
          });
          // An answer without `Settings` counts as inactive. A failed call doesn't get here:
          // `inOrder` notes the failure and goes on with the next step.
          if (!Settings?.IsUserActive) await dispatch.app.logoutUser();
        },
        () => dispatch.users.getUsers(),
      );
    },

    async syncMessages(): Promise<void> {
      await dispatch.notificationMessages.getNotificationMessages();
    },

    async syncSettings(): Promise<void> {
      await together(
        dispatch.mobileSettings.getMobileSettings(),
        // The work-order settings say whether there are service reports.
        inOrder(
          () => dispatch.workOrderSettings.getWorkOrderSettings(),
          () => dispatch.serviceReportSettings?.getServiceReportSettings(),
        ),
        dispatch.roleAssignment.getRoleAssignment(),
        dispatch.globalSettings.getGlobalSettings(),
        dispatch.priority.getPriorities(),
        dispatch.ticketSettings?.getTicketSettings(),
        dispatch.workOrderCreationSettings.getWorkOrderCreationSettings(),
        dispatch.integrationSettings.getIntegrationSettings(),
      );
    },

    async syncTypes(): Promise<void> {
      // These loads all start at once, so none of them may rely on the result of another.
      await together(
        dispatch.orderTypes.getOrderTypes(),
        dispatch.statusTypes.getStatusTypes(),
        dispatch.followUpTaskTypes.getFollowUpTaskTypes(),
        dispatch.commentTypes.getCommentTypes(),
        dispatch.activityTypes.getActivityTypes(),
        dispatch.ticketTypes?.getTicketTypes(),
        dispatch.catalogProfile.getCatalogProfiles(),
        dispatch.assetCategory?.getAssetCategory(),
        dispatch.workTypes.getWorkTypes(),
        dispatch.readingNotes.getReadingNotes(),
        dispatch.hintsTypes.getHintTypes(),
      );
    },

    async syncOrders(): Promise<void> {
      // Local orders are uploaded before the pools are read, since a load replaces what its slice
      // holds. The records that hang on orders follow once assignments and orders are there. Among
      // them, the four asset steps run one after the other, beside the remaining loads.
      await inOrder(
        () => dispatch.orders.uploadLocalWorkOrders(),
        () => dispatch.workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments(),
        () => dispatch.orders.getOrders(),
        () => {
          dispatch.timeConfirmations?.resetState();
          dispatch.assetModel?.resetState();
          dispatch.teamBacklog?.resetState();
          return together(
            dispatch.status.getStatus(),
            dispatch.partners.getPartners(),
            dispatch.contacts.getPartners(),
            dispatch.tasks.getTasks(),
            dispatch.comments.reloadComments(),
            inOrder(
              () => dispatch.assets.getWorkOrderLocation(),
              () => dispatch.assets.getWorkOrderAsset(),
              () => dispatch.statusSet.getStatusSet(),
              () => dispatch.deviceReplacement?.getDeviceReplacement(),
            ),
          );
        },
        () => dispatch.productConfirmations?.reset(),
        () => dispatch.checklist?.getChecklistBlobs(),
      );
    },

    async syncAssets(): Promise<void> {
      // A model that isn't registered gives undefined, which `together` takes as a finished load.
      await together(dispatch.assetAttributes?.getAssetAttributes(), dispatch.assetUpdate?.getAssetUpdate());
    },

    /** Syncs first, unless told not to; when that fails, the user stays signed in. */
    async logoutUser(syncFirst = true): Promise<void> {
      if (syncFirst) {
        // Noted before the sync, to compare it with the user who is there afterwards.
        const { Email } = store.getState().app.user;
        await dispatch.app.syncApp();
        // The cloud may have ended the session meanwhile, and somebody else be there.
        if (store.getState().app.user.Email !== Email) return;
      }
      await endSession();
    },
  };
};

/** The back end's own texts for a language; nothing while the device is offline. */
const fetchTexts = async (language: string) =>
  (await isOnline())
    ? Integration.call('read-translations-mobile', { locales: [language], type: 'mobile' })
    : undefined;

/**
 * A missing address and an empty one both mean that nobody is signed in.
 */
const isSignedIn = () => Boolean(store.getState().app.user.Email);

/** Runs the steps one after the other, as long as somebody is signed in. */
async function inOrder(...steps: (() => unknown)[]) {
  const failures: unknown[] = [];
  for (const step of steps) {
    // Holds the next step back while a logout runs. If its sync fails, the user is still there and
    // the steps go on; if it succeeds, the check below ends the loop. `until` waits as long as it
    // gets undefined, hence the conversion of false.
    await until(store.subscribe, () => !store.getState().loading.effects.app.logoutUser || undefined);
    // Leaving early is no failure in itself, but failures of earlier steps are still thrown.
    if (!isSignedIn()) break;
    try {
      await step();
    } catch (failure) {
      failures.push(failure);
    }
  }
  // The caller learns only of the first failure.
  if (failures.length) throw failures[0];
}

/** Waits for all loads. */
async function together(...loads: unknown[]) {
  // `Promise.all` would reject at the first failure and let the next step start while other loads
  // are still running. The failure thrown is the first in the order of the arguments, not in time.
  const failed = (await Promise.allSettled(loads)).find(load => load.status === 'rejected');
  if (failed) throw failed.reason;
}
