import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { navigationRef } from '~/routing/navigationRef';
import type { ParamList } from '~/routing/RouteParams';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { selectComponents } from '../models/orderParts';
import { ComponentExchangeScreen } from './ComponentExchangeScreen';

const Stack = createStackNavigator<ParamList>();

test('the batch follows the serial number, also back to the first one', async () => {
  const place = { ProductId: 'MOTOR', StorageLocation: 'VAN', OrganizationId: 'north' };
  const Batches = ['1', '2'].map(id => ({ BatchId: `B${id}`, Stock: 1, SerialIds: [`M-${id}`] }));
  const app = await startWithOrder({
    WorkOrder: [
      {
        OrderId: 'pump',
        OrderTypeId: 'REPAIR',
        OrganizationId: 'north',
        PlannedProducts: [{ ...place, Amount: 1 }],
      },
    ],
    Product: [{ ProductId: 'MOTOR' }],
    ProductText: [{ ProductTextId: 'MOTOR', ProductId: 'MOTOR', Language: 'EN', Text: 'Motor' }],
    ProductStock: [{ ...place, ProductStockId: 'MOTOR', Stock: 2, SerialIds: ['M-1', 'M-2'], Batches }],
  });
  onTestFinished(app.stop);
  await app.store.dispatch.productConfirmations.getProductConfirmations();
  const getUnit = () => selectComponents(app.store.getState())[0];
  const componentId = getUnit()?.componentId ?? '';
  await app.store.dispatch.componentExchange.stageComponent({ componentId, serialId: 'M-1', batchId: 'B1' });
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
          <Stack.Screen
            name={ERoute.COMPONENT_EXCHANGE}
            component={ComponentExchangeScreen}
            initialParams={{ componentId }}
          />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  for (const [serial, batch] of [
    ['M-2', 'B2'],
    ['M-1', 'B1'],
  ] as const) {
    await page.getByRole('combobox', { name: 'Serial Number' }).click();
    await page.getByRole('option', { name: serial }).click();
    await expect.element(page.getByRole('combobox', { name: 'Batch' })).toHaveTextContent(batch);
  }
});
