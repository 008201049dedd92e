/*
 * Drives the form through a simulated restart: an order is filled in, its draft is stored, a new
 * session begins and the form opens again. The draft is held back during that opening so that a
 * second picture can arrive first. What counts at the end is that draft and new picture are
 * merged, and that the restored type doesn't reset the checkbox.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { storeDrafts } from '~/core/drafts';
import { startSession } from '~/platform';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { holdDrafts } from '~tests/holdDrafts';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { NEW_ORDER } from './creationValues';
import { WorkOrderCreationScreen } from './WorkOrderCreationScreen';

const { ORDER_DETAILS, WORK_ORDER_CREATION } = ERoute;

test('after the app has ended, a new order is as the user has left it, and keeps a picture that was added meanwhile', async () => {
  const app = await startWithOrder({
    OrderType: ['REPAIR', 'PM03'].map(OrderType => ({ OrderType })),
    WorkOrderCreationSettings: ['REPAIR', 'PM03'].map(type => ({
      WorkOrderCreationSettingsId: type,
      OrderTypes: [type],
      IsCreation: true,
      HasDirectProcessing: type === 'REPAIR',
      Fields: [{ Key: 'IMAGES', IsVisible: true }],
    })),
  });
  onTestFinished(() => app.stop());
  await showScreens(app.store, ORDER_DETAILS, { [WORK_ORDER_CREATION]: WorkOrderCreationScreen });
  const type = page.getByRole('combobox', { name: 'Work Order Type' });
  const direct = page.getByRole('checkbox', { name: 'Enable direct processing' });
  const addPicture = (DocumentId: string) =>
    app.store.dispatch.attachments.addAttachments([
      { DocumentId, ObjectId: NEW_ORDER, Data: 'AAAA', Extension: 'png', isStaged: true },
    ]);
  navigationRef.navigate(WORK_ORDER_CREATION);
  await type.click();
  await page.getByRole('option', { name: 'REPAIR' }).click();
  await expect.element(direct).toBeChecked();
  // REPAIR has just ticked the box by itself, so unticking it leaves a value that differs from the
  // type's default. If the restore were handled like a choice of REPAIR, the box would be ticked
  // again at the end.
  await direct.click();
  await addPicture('first');
  await storeDrafts();

  // The next session begins as after a restart, and the device is busy.
  startSession();
  navigationRef.goBack();
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  await app.store.dispatch.attachments.clearCacheAttachment('WorkOrder');
  const release = holdDrafts();
  navigationRef.navigate(WORK_ORDER_CREATION);
  await expect.element(type).toBeVisible();
  // This picture arrives while the form is open and its draft is still held. A restore that
  // replaced the pictures would end with one image instead of two.
  await addPicture('second');
  release();
  await expect.element(page.getByText('2 Images')).toBeVisible();
  await expect.element(type).toHaveAccessibleName(/REPAIR/);
  await expect.element(direct).not.toBeChecked();
});
