/*
 * Runs the exchange screen in a browser, on a real store that is filled with one order, its two
 * motors and their stock. `openMotor` prepares the data, stages a first choice if one is given,
 * and shows the form of the first unit. The tests then act through accessible roles and names, and
 * some stage the second unit through the returned store while the form is open.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { cameraScreens } from '../../camera/routes';
import { selectComponents } from '../models/orderParts';
import { ComponentExchangeScreen } from './ComponentExchangeScreen';

const Stack = createStackNavigator();

/**
 * Opens the form of the first of two motors that are planned for an order. With a serial number and a batch, it is filled
 * already. One of the motors in stock has been built in before, on another order.
 */
async function openMotor(filled?: { serialId: string; batchId: string }) {
  // Shared by the planned product and the stock record, so that both name the same product,
  // storage location and organization.
  const place = { ProductId: 'MOTOR', StorageLocation: 'VAN', OrganizationId: 'north' };
  // One serial number per batch: B1 holds M-1 and B2 holds M-2, so the chosen number alone decides
  // which batch a test expects. The stock also lists a number that is in neither batch.
  const Batches = ['1', '2'].map(id => ({ BatchId: `B${id}`, Stock: 1, SerialIds: [`M-${id}`] }));
  // Each id doubles as the serial number. Both assets are titled Motor, so only that number tells
  // their radio buttons apart, as in "Motor A-17" and "Motor B-4".
  const motors = ['A-17', 'B-4'];
  const app = await startWithOrder({
    WorkOrder: [
      {
        OrderId: 'pump',
        OrderTypeId: 'REPAIR',
        OrganizationId: 'north',
        PlannedProducts: [{ ...place, Amount: 2 }],
        AssetList: motors.map(AssetId => ({ AssetId })),
      },
    ],
    Asset: motors.map(id => ({ AssetId: id, SerialNumber: id, Title: 'Motor', ExchangeType: 'MOTOR' })),
    Product: [{ ProductId: 'MOTOR', Type: 'MOTOR' }],
    ProductText: [{ ProductTextId: 'MOTOR', ProductId: 'MOTOR', Language: 'EN', Text: 'Motor' }],
    ComponentExchange: [
      {
        ComponentExchangeId: 'former',
        ObjectId: 'another order',
        NewProductId: 'MOTOR',
        NewSerialId: 'M-1',
        ChangeControl: { UserId: 'ada@example.com' },
      },
    ],
    ProductStock: [
      { ...place, ProductStockId: 'MOTOR', Stock: 2, SerialIds: ['M-1', 'M-2', 'Valve  '], Batches },
    ],
  });
  // Registered before the steps that follow, so the app is stopped even if one of them throws.
  onTestFinished(app.stop);
  await app.store.dispatch.productConfirmations.getProductConfirmations();
  const getUnit = () => selectComponents(app.store.getState())[0];
  const componentId = getUnit()?.componentId ?? '';
  // Must come before the screen is shown, since the form takes its default values only once, when
  // it mounts.
  if (filled) await app.store.dispatch.componentExchange.stageComponent({ componentId, ...filled });
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen
            name={ERoute.COMPONENT_EXCHANGE}
            component={ComponentExchangeScreen}
            initialParams={{ componentId }}
          />
          <Stack.Screen name={ERoute.CAMERA} component={cameraScreens.CAMERA} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  // Lets a test stage the other unit while the form of the first one is open.
  return app.store;
}

/**
 * A locator is looked up anew at each use, so it can be created before a screen exists and be
 * shared by the tests.
 */
const batch = page.getByRole('combobox', { name: 'Batch' });

async function chooseSerial(serialId: string) {
  await page.getByRole('combobox', { name: 'Serial Number' }).click();
  await page.getByRole('option', { name: serialId }).click();
}

test('the batch follows the serial number, also back to the first one', async () => {
  await openMotor({ serialId: 'M-1', batchId: 'B1' });
  // M-2 gets its batch from the stock. M-1 is the number the form was opened with, so its batch
  // comes from the values at opening, and the way back needs a check of its own.
  for (const [serialId, batchId] of [
    ['M-2', 'B2'],
    ['M-1', 'B1'],
  ] as const) {
    await chooseSerial(serialId);
    await expect.element(batch).toHaveTextContent(batchId);
  }
});

test('a serial number that the office has stored with blanks at its end is chosen by its label', async () => {
  await openMotor();
  await page.getByRole('button', { name: 'QR' }).click();
  await expect.element(page.getByRole('combobox', { name: 'Serial Number Valve' })).toBeVisible();
});

test('a missing batch that follows from the serial number is no error any more', async () => {
  await openMotor();
  // This failed attempt counts as submitting. From then on a batch that is filled in by the serial
  // number is validated at once, which clears the error below.
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.element(batch).toBeInvalid();
  await chooseSerial('M-2');
  await expect.element(batch).toHaveTextContent('B2');
  await expect.element(batch).toBeValid();
});

test('an asset that another unit replaces is not heard as a second choice', async () => {
  const store = await openMotor();
  // The second unit, whose form isn't open. What is staged for it has to reach the open form
  // through the store.
  const componentId = selectComponents(store.getState())[1]?.componentId ?? '';
  await store.dispatch.componentExchange.stageComponent({
    componentId,
    serialId: 'M-2',
    batchId: 'B2',
    replacement: { AssetId: 'A-17' },
  });
  await expect.element(page.getByRole('radio', { name: 'Motor A-17' })).toBeDisabled();
  await page.getByRole('radio', { name: 'Motor B-4' }).click();
  const heard = page.getByRole('radio', { checked: true });
  // `elements()` reads the page once and doesn't wait, so the count is polled until the click has
  // taken effect.
  await expect.poll(() => heard.elements()).toHaveLength(1);
  await expect.element(heard).toHaveAccessibleName('Motor B-4');
});

test('only the serial number of another unit of this order is barred', async () => {
  const store = await openMotor();
  const componentId = selectComponents(store.getState())[1]?.componentId ?? '';
  await store.dispatch.componentExchange.stageComponent({ componentId, serialId: 'M-2', batchId: 'B2' });
  await page.getByRole('combobox', { name: 'Serial Number' }).click();
  // M-2 is staged for the second unit and therefore barred. M-1 was built in too, but on another
  // order, so it can still be chosen.
  await expect.element(page.getByRole('option', { name: 'M-2' })).toBeDisabled();
  await page.getByRole('option', { name: 'M-1' }).click();
  await expect.element(batch).toHaveTextContent('B1');
});
