import { getGlobalT } from '~/i18n';
import type { RecordOf } from '~/schema';
import { dialogs } from '../dialogs';
import { Integration } from '../integration';
import { logFailure } from '../log';
import { isOnline } from '../network';
import { type Dispatch, store } from '../store';
import { handOverWork } from './work';

/** The parts of the store that a reload fills from the pools. */
export const ESync = {
  /** Everything. */
  FULL: 'FULL',
  /** The orders and the records that belong to them. */
  ORDER: 'ORDER',
} as const;
export type ESync = (typeof ESync)[keyof typeof ESync];

/**
 * The effects of the model `app` that fill the store from the pools again. Each load first reads and then replaces the
 * old records, so nothing disappears from the screen. No load waits for the cloud: calls to it run `beside` the reload.
 */
export const reloadEffects = (dispatch: Dispatch) => {
  return {
    async syncAppData(scope: ESync): Promise<void> {
      const { app, appError, pools, time, times, extensionField, mobileAssetConfiguration } = dispatch;
      const scopes = {
        FULL: [
          () => app.syncUsers(),
          () => app.syncSettings(),
          // The lists are loaded first.
          () => together(app.syncOrders(), app.syncTypes(), app.syncAssets(), app.syncMessages()),
        ],
        ORDER: [() => app.syncOrders()],
      };
      await inOrder(
        () => app.getSourcePath(),
        () => appError.resetError(),
        () => pools.getPools(),
        ...(scopes[scope] ?? []),
        () => time.syncTime(),
        () => times.getTimeRange(),
        () => extensionField.getFilterExtensionFieldList(),
        () => mobileAssetConfiguration.getMobileAssetConfiguration(),
      );
    },

    async syncUsers(): Promise<void> {
      const { Email = '' } = store.getState().app.user;
      await inOrder(
        () => dispatch.app.getUser(Email),
        () => handOverWork(Email),
        () => beside(checkUser(dispatch, Email)),
        () => dispatch.users.getUsers(),
      );
    },

    async syncMessages(): Promise<void> {
      await together(
        dispatch.notificationMessages.getNotificationMessages(),
        dispatch.userEvent.getUserEvents(),
      );
    },

    async syncSettings(): Promise<void> {
      await together(
        dispatch.mobileSettings.getMobileSettings(),
        // The work-order settings tell whether there are service reports.
        inOrder(
          () => dispatch.workOrderSettings.getWorkOrderSettings(),
          () => dispatch.serviceReportSettings.getServiceReportSettings(),
          () => beside(dispatch.serviceReportSettings.getLogos()),
        ),
        dispatch.roleAssignment.getRoleAssignment(),
        dispatch.globalSettings.getGlobalSettings(),
        // The cards of the orders show these two.
        dispatch.priority.getPriorities(),
        dispatch.statusTypes.getStatusTypes(),
        dispatch.ticketSettings.getTicketSettings(),
        dispatch.workOrderCreationSettings.getWorkOrderCreationSettings(),
        // Fields that came after an order is open would push its cards down.
        dispatch.extensionField.getExtensionField('WorkOrder'),
        dispatch.integrationSettings.getIntegrationSettings(),
      );
    },

    async syncTypes(): Promise<void> {
      await together(
        dispatch.orderTypes.getOrderTypes(),
        dispatch.followUpTaskTypes.getFollowUpTaskTypes(),
        dispatch.commentTypes.getCommentTypes(),
        dispatch.activityTypes.getActivityTypes(),
        dispatch.ticketTypes.getTicketTypes(),
        dispatch.catalogProfile.getCatalogProfiles(),
        dispatch.assetCategory.getAssetCategory(),
        dispatch.workTypes.getWorkTypes(),
        dispatch.readingNotes.getReadingNotes(),
        dispatch.hintsTypes.getHintTypes(),
        // These would otherwise push the fields below them down when a form has just opened.
        dispatch.extensionField.getExtensionField('TimeConfirmation'),
        dispatch.extensionField.getExtensionField('ProductConfirmation'),
      );
    },

    async syncOrders(): Promise<void> {
      await inOrder(
        () => dispatch.orders.beginLoad(),
        // The app may have been closed during a download.
        () => dispatch.orders.restoreEarlierWork(),
        () =>
          together(
            dispatch.workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments(),
            dispatch.orders.getOrders(),
          ),
        () => dispatch.status.getStatus(),
        () =>
          together(
            dispatch.tasks.getTasks(),
            dispatch.partners.getPartners(),
            dispatch.contacts.getPartners(),
            dispatch.businessPartner.reloadBusinessPartners(),
            inOrder(
              () => dispatch.assets.getWorkOrderLocation(),
              () => dispatch.assets.getWorkOrderAsset(),
              () => dispatch.statusSet.getStatusSet(),
              () => dispatch.deviceReplacement.getDeviceReplacement(),
            ),
          ),
        // The banner of a running timer comes together with the list.
        () => dispatch.time.syncTime(false),
        // The cards are complete now, or a part of them can't be read. In both cases the order list shows them.
        () => dispatch.orders.endLoad(),
        () => dispatch.orders.loadOpen(),
        () => {
          beside(dispatch.orders.uploadLocalWorkOrders());
          beside(dispatch.teamBacklog.reload());
          beside(dispatch.checklist.getChecklistBlobs());
          beside(dispatch.attachments.deleteOldCopies());
        },
        () => dispatch.orders.tellAssigned(),
      );
    },

    async syncAssets(): Promise<void> {
      await together(
        dispatch.assetAttributes.getAssetAttributes(),
        dispatch.assetUpdate.getAssetUpdate(),
        dispatch.assets.reloadAssets(),
      );
    },
  };
};

/** Logs the user out if the cloud says that the user is no longer active, and tells why. The last work is sent before that. */
async function checkUser(dispatch: Dispatch, Email: string) {
  if (!(await isOnline())) return;
  const { Settings } = await Integration.call<RecordOf<'User'>>('read-user-mobile', { key: Email });
  if (Settings?.IsUserActive) return;
  const t = getGlobalT();
  const children = t('screens:Login.inactiveUserError');
  // Also to a user who stays, since not everything could be sent.
  await dispatch.app
    .logoutUser()
    .finally(() => dialogs.showModal({ title: t('commons:error'), showClose: true, children }));
}

/** For calls that wait for the cloud. A failure is only shown by the mark on the sync button. */
function beside(call: Promise<unknown> | undefined) {
  call?.catch(failure => {
    logFailure('Cannot finish a reload: ', failure);
    store.dispatch.appError.setSyncError(true);
  });
}

/** Runs the steps one after the other. A failed step doesn't stop the next. */
async function inOrder(...steps: (() => unknown)[]) {
  const failures: unknown[] = [];
  for (const step of steps) {
    try {
      await step();
    } catch (failure) {
      failures.push(failure);
    }
  }
  if (failures.length) throw failures[0];
}

/** Waits for all loads. */
async function together(...loads: unknown[]) {
  const failed = (await Promise.allSettled(loads)).find(load => load.status === 'rejected');
  if (failed) throw failed.reason;
}
