/*
 * Runs the parts form and the screen of a single part on a started app and checks what comes back
 * from drafts after a new session. Each test enters parts, stores the drafts, ends the session
 * with endApp and opens the form again. A second draft, opened through openOther, tells when
 * restoring is over. The tests share the app, which is started before and stopped after each of
 * them.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Api } from '~/core/api';
import { openDraft, storeDrafts } from '~/core/drafts';
import { selectStagedForms } from '~/models/checklists/productForms';
import { startSession } from '~/platform';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { holdDrafts } from '~tests/holdDrafts';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { selectIsStaged, selectStaged } from '../models/orderParts';
import { writeProducts } from '../models/writeProducts';
import { productScreens } from '../routes';

const { ORDER_DETAILS, PRODUCTS_FORM, EDIT_PRODUCT_FORM } = ERoute;

let app: Awaited<ReturnType<typeof startWithOrder>>;

/** The order plans two seals and three rings. */
beforeEach(async () => {
  // Both are also in stock, nine of each at the same place, so a quantity on screen reads like 1 /
  // 2 for seals and 2 / 3 for rings.
  const planned = { SEAL: 2, RING: 3 };
  const ids = Object.keys(planned);
  const place = { StorageLocation: 'VAN', OrganizationId: 'north' };
  const PlannedProducts = Object.entries(planned).map(([ProductId, Amount]) => ({
    ProductId,
    Amount,
    ...place,
  }));
  app = await startWithOrder({
    WorkOrder: [{ OrderId: 'pump', OrderTypeId: 'REPAIR', OrganizationId: 'north', PlannedProducts }],
    Product: ids.map(ProductId => ({ ProductId })),
    ProductText: ids.map(id => ({ ProductTextId: id, ProductId: id, Language: 'EN', Text: id })),
    ProductStock: ids.map(id => ({ ProductStockId: id, ProductId: id, Stock: 9, ...place })),
  });
  // The form takes up its draft only once the state has an entry for the assignment's
  // confirmations.
  await app.store.dispatch.productConfirmations.getProductConfirmations();
  const { [PRODUCTS_FORM]: form, [EDIT_PRODUCT_FORM]: part } = productScreens;
  await showScreens(app.store, ORDER_DETAILS, { [PRODUCTS_FORM]: form, [EDIT_PRODUCT_FORM]: part });
});
afterEach(() => app.stop());

/**
 * A screen further down may still hold a button of the same name, such as Save, so the last match
 * is pressed.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
const see = (text: string) => expect.element(page.getByText(text, { exact: true }).last()).toBeVisible();
const isStaged = () => selectIsStaged(app.store.getState());

async function openPart(id: string) {
  // The key joins the product, organisation and storage location of the stock record above.
  // Nothing follows the last separator.
  navigationRef.navigate(EDIT_PRODUCT_FORM, { rowKey: `${id}~north~VAN~` });
  await expect.element(page.getByRole('textbox', { name: 'Quantity' }).last()).toBeVisible();
}

async function enterQuantity(quantity: string) {
  await page.getByRole('textbox', { name: 'Quantity' }).last().fill(quantity);
  await press('Save');
  // Saving takes a moment. Without this wait the next step could run while the part is still open.
  await expect.poll(getRoute).toBe(PRODUCTS_FORM);
}

async function enterSeals(quantity: string) {
  await openPart('SEAL');
  await enterQuantity(quantity);
}

/** The next session begins as after a restart. */
async function endApp() {
  startSession();
  // Read before going back, since the form asks for confirmation only while something is staged.
  const wasStaged = isStaged();
  navigationRef.goBack();
  if (wasStaged) await press('Confirm');
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
}

/**
 * The promise settles when openDraft calls its third argument with the restored input.
 */
const openOther = (input?: string) => new Promise(resolve => openDraft('another form', () => input, resolve));

/** Until the other form has its input back. This one has it by then. */
const untilRestored = () => openOther();

test('after the app has ended, parts are as they were entered, below what was entered since, but not in a locked form', async () => {
  navigationRef.navigate(PRODUCTS_FORM);
  await press('Confirm All');
  // Shows that the parts are staged before the drafts are stored.
  await see('3 / 3');
  app.store.dispatch.products.setStagedForms({
    assignmentId: 'pump-ada',
    forms: [{ productId: 'hose', checklistId: 'hose', changes: {} }],
  });
  openOther('typed');
  await storeDrafts();
  await endApp();

  navigationRef.navigate(PRODUCTS_FORM, { isLocked: true });
  await see('0 / 3');
  // Nothing would be staged before the drafts are read either, so the check below means something
  // only after this.
  await untilRestored();
  expect(isStaged()).toBe(false);
  navigationRef.goBack();
  await expect.poll(getRoute).toBe(ORDER_DETAILS);

  // Holds the drafts back, so that one seal is entered and the ring is open before the earlier
  // quantities arrive.
  const release = holdDrafts();
  navigationRef.navigate(PRODUCTS_FORM);
  await see('0 / 3');
  await enterSeals('1');
  await openPart('RING');
  release();
  // One is the seal entered just now, the other the ring from the draft. The draft has two seals,
  // but 1 / 2 below shows that the newer entry stays.
  await expect.poll(() => selectStaged(app.store.getState()).length).toBe(2);
  await enterQuantity('2');
  await see('1 / 2');
  await see('2 / 3');
  expect(selectStagedForms(app.store.getState())).toHaveLength(1);
});

test('parts that were stored while their form stays open do not come back with an older quantity', async () => {
  navigationRef.navigate(PRODUCTS_FORM);
  await enterSeals('2');
  openOther('typed');
  // The draft now holds two seals, which must not return once one seal has been written.
  await storeDrafts();
  // As a new status of the order does it.
  await writeProducts();
  await enterSeals('1');
  await writeProducts();
  await endApp();
  navigationRef.navigate(PRODUCTS_FORM);
  await see('1 / 2');
  await untilRestored();
  expect(isStaged()).toBe(false);
  const lines = await Api.getOrThrow('ProductConfirmation');
  // A single line with the last quantity: the second write replaced the first and added none.
  expect([...lines.values()].map(({ Quantity }) => Quantity)).toEqual(['1']);
});
