/*
 * Runs the batch screen against a started app and a real navigator to check which entries a save
 * leaves staged. The setup leaves batch B1 with a stock of 0 and a confirmed line of 4, so a
 * quantity can only come from what that line already holds. The tests open the screen through the
 * navigation ref, type into the form as a user would, and compare the staged entries once the app
 * is back on the product list.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { selectProductsByTypes, selectStaged } from '../models/orderParts';
import { writeProducts } from '../models/writeProducts';
import { productScreens } from '../routes';
import type { StagedEntry } from '../rules/ledger';
import { getRowKey, type OrderRow, toEntry } from '../rules/rows';

const { PRODUCTS_FORM, PRODUCTS_BATCH_LIST } = ERoute;
const Stack = createStackNavigator();

let app: Awaited<ReturnType<typeof startWithOrder>>;

/** The order has taken all of the only batch. */
beforeEach(async () => {
  // These three values are shared by the stock and the confirmation, so that both describe the
  // same product at the same location.
  const glue = { ProductId: 'GLUE', StorageLocation: 'VAN', OrganizationId: 'north' };
  app = await startWithOrder({
    Product: [{ ProductId: 'GLUE' }],
    ProductStock: [{ ...glue, ProductStockId: 'GLUE', Stock: 0, Batches: [{ BatchId: 'B1', Stock: 0 }] }],
    ProductConfirmation: [
      {
        ...glue,
        ProductConfirmationId: 'taken',
        ObjectId: 'pump',
        OrderId: 'pump',
        WorkOrderSchedulingAssignmentId: 'pump-ada',
        BatchId: 'B1',
        Quantity: '4',
      },
    ],
  });
  await app.store.dispatch.orders.loadOpen();
  await app.store.dispatch.productConfirmations.getProductConfirmations();
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name={PRODUCTS_FORM} component={productScreens.PRODUCTS_FORM} />
          <Stack.Screen name={PRODUCTS_BATCH_LIST} component={productScreens.PRODUCTS_BATCH_LIST} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  // The tests navigate through the ref as their first step in the interface, which works only once
  // the container is ready.
  await expect.poll(() => navigationRef.isReady()).toBe(true);
});
afterEach(() => app.stop());

/**
 * Reads the store on each call, so a second round gets the row with what the first one staged.
 */
const getRow = () => selectProductsByTypes(app.store.getState(), 'BATCH')[0] as OrderRow;

async function save(quantity: string) {
  await page.getByRole('textbox', { name: 'Quantity used' }).fill(quantity);
  await page.getByRole('button', { name: 'Save' }).last().click();
  // The form leaves only after the staging is done, so reading the store before the route changes
  // could give the old entries.
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe(PRODUCTS_FORM);
  return selectStaged(app.store.getState());
}

test('a batch that is removed and entered again can take the same quantity, which changes nothing', async () => {
  const enterAgain = async (quantity: string) => {
    navigationRef.navigate(PRODUCTS_BATCH_LIST, { rowKey: getRowKey(getRow()) });
    await page.getByRole('button', { name: 'Remove' }).click();
    await page.getByRole('button', { name: 'Add' }).last().click();
    return save(quantity);
  };
  // The added line starts with an empty cloudId and gets 'taken' back through its batch, so this
  // is one changed line of 3, not a removal plus a new line. Entering 4 again equals the confirmed
  // quantity, and nothing stays staged.
  expect(await enterAgain('3')).toMatchObject([{ cloudId: 'taken', quantity: 3 }]);
  expect(await enterAgain('4')).toEqual([]);
});

test('a batch is taken once, also if it was staged since its form was opened', async () => {
  const row = getRow();
  const stage = (entry: Pick<StagedEntry, 'cloudId' | 'quantity'>) =>
    app.store.dispatch.products.addStaged({
      entries: [toEntry(row, { mode: 'ADD', batchId: 'B1', ...entry })],
    });
  // With its quantity at 0 the confirmed line no longer fills the form, so `isCreate` opens it
  // with one new line.
  await stage({ cloudId: 'taken', quantity: 0 });
  await writeProducts();
  navigationRef.navigate(PRODUCTS_BATCH_LIST, { rowKey: getRowKey(row), isCreate: true });
  await expect.element(page.getByRole('textbox', { name: 'Quantity used' })).toBeVisible();
  // This comes after the form took its values, so the form doesn't know the line 'new'. The save
  // must find it by batch and change its 3 to 2 instead of staging a second line for B1.
  await stage({ cloudId: 'new', quantity: 3 });
  expect(await save('2')).toMatchObject([{ cloudId: 'new', quantity: 2 }]);
});
