/*
 * Checks on the real screens that a double press stages a part only once and that nothing can be
 * added during a save. To make room for a second press, drawing an id is slowed down, and in the
 * last test calls to the platform are held back. Each test sets up an order, opens the parts form
 * with openParts and then counts what is staged in the store.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { selectStagedForms } from '~/models/checklists/productForms';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { bridge, UtilsManager } from '~/platform';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { checklistOf } from '~tests/checklist';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { checklistScreens } from '../checklists/routes';
import { selectStaged } from './models/orderParts';
import { productScreens } from './routes';

const { PRODUCTS_FORM, EDIT_PRODUCT_FORM, NON_STOCK_PRODUCT_FORM } = ERoute;
const Stack = createStackNavigator();

let app: Awaited<ReturnType<typeof startWithOrder>>;

/** The order plans two seals. The device takes its time to answer. */
beforeEach(async () => {
  // Its only field is called name, which is the one that the third case below fills in.
  const hose = checklistOf('hose', 'PRODUCT_FORM', { name: { type: 'Text' } });
  const PlannedProducts = [{ ProductId: 'SEAL', StorageLocation: 'VAN', Amount: 2 }];
  app = await startWithOrder(
    {
      CheckList: [hose.record],
      WorkOrderSettings: [
        {
          WorkOrderSettingsId: 'repairs',
          Organizations: ['north'],
          RelevantOrderTypes: ['REPAIR'],
          Product: { IsVisible: true, ProductForms: ['hose'] },
        },
      ],
      WorkOrder: [{ OrderId: 'pump', OrderTypeId: 'REPAIR', OrganizationId: 'north', PlannedProducts }],
      Product: [{ ProductId: 'SEAL' }],
      ProductText: [{ ProductTextId: 'SEAL', ProductId: 'SEAL', Language: 'EN', Text: 'Seal' }],
      ProductStock: [
        {
          ProductStockId: 'SEAL',
          ProductId: 'SEAL',
          StorageLocation: 'VAN',
          OrganizationId: 'north',
          Stock: 9,
        },
      ],
    },
    [hose.file],
  );
  // The form for the hose needs its checklist, and the parts form needs the order and its
  // confirmations, so all are loaded before a screen is shown.
  await app.store.dispatch.checklist.getChecklistBlobs();
  await app.store.dispatch.orders.loadOpen();
  await app.store.dispatch.productConfirmations.getProductConfirmations();
  // Kept before the spy takes its place, since the slow version still needs a real id.
  const draw = UtilsManager.generateUUID;
  vi.spyOn(UtilsManager, 'generateUUID').mockImplementation(async () => {
    // Leaves the first press waiting while the second one arrives.
    await new Promise(resolve => setTimeout(resolve, 200));
    return draw();
  });
});
afterEach(async () => {
  // Gives the next test the undelayed function, which it would otherwise wrap in a second delay.
  vi.restoreAllMocks();
  await app.stop();
});

async function openParts() {
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name={PRODUCTS_FORM} component={productScreens.PRODUCTS_FORM} />
          <Stack.Screen name={EDIT_PRODUCT_FORM} component={productScreens.EDIT_PRODUCT_FORM} />
          <Stack.Screen name={NON_STOCK_PRODUCT_FORM} component={checklistScreens.NON_STOCK_PRODUCT_FORM} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  // The navigator starts with its first screen. Waiting for it makes sure that the container is
  // ready before a case navigates on.
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe(PRODUCTS_FORM);
}

// Each case names a button and, if it isn't on the parts form itself, how to open its screen and
// which field to fill.
test.each<[string, button: string, field?: string, open?: () => void]>([
  ['all planned parts', 'Confirm All'],
  [
    'a part',
    'Save',
    'Quantity',
    () => navigationRef.navigate(EDIT_PRODUCT_FORM, { rowKey: 'SEAL~north~VAN~' }),
  ],
  [
    'a part that is not in stock',
    'Save',
    'name',
    () => navigationRef.navigate(NON_STOCK_PRODUCT_FORM, { checklistId: 'hose' }),
  ],
])('a double press takes %s once', async (_, button, field, open) => {
  await openParts();
  open?.();
  // The 2 serves as a quantity in one case and as plain text in the other.
  if (field) await page.getByRole('textbox', { name: field }).last().fill('2');
  await page.getByRole('button', { name: button }).last().dblClick();
  // Parts in stock and parts with a form are staged apart. Each case adds to one of the two, so
  // the sum is 1 if the press counted once. Confirming all gives 1 as well, since the two planned
  // seals are one part.
  const count = () =>
    selectStaged(app.store.getState()).length + selectStagedForms(app.store.getState()).length;
  // Waits for the first entry, as a count taken too early would be 0. The pause after it is longer
  // than the 200 milliseconds that an id takes.
  await expect.poll(count).toBeGreaterThan(0);
  // A second one would come a moment later.
  await new Promise(resolve => setTimeout(resolve, 300));
  expect(count()).toBe(1);
});

test('nothing can be added while the parts are saved', async () => {
  await openParts();
  await page.getByRole('button', { name: 'Confirm All' }).click();
  await expect.poll(() => selectStaged(app.store.getState()).length).toBe(1);
  const add = page.getByRole('button', { name: 'Add', exact: true }).element();
  // Asks what lies at the middle of the button. For one at x 100 with a width of 40 that is x 120.
  // Once something covers the button, the page answers with another element.
  const isInReach = () => {
    const { x, y, width, height } = add.getBoundingClientRect();
    return add.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  };
  // Without this the later check for false could pass with a button that was never in reach.
  expect(isInReach()).toBe(true);
  // Taken before it is replaced below, so that the held calls can still go through.
  const { call } = bridge();
  let answer = () => {};
  const answered = new Promise<void>(resolve => {
    answer = resolve;
  });
  // Each call waits for the answer and then goes on with its own arguments, so the save can't
  // finish before the test has looked at the button.
  bridge().call = (...given) => void answered.then(() => call(...given));
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(isInReach).toBe(false);
  answer();
  await expect.poll(isInReach).toBe(true);
  // The cover is lifted after a failed save too. That nothing is staged any more shows that this
  // one went through.
  expect(selectStaged(app.store.getState())).toEqual([]);
});
