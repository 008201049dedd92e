import { NavigationContainer } from '@react-navigation/native';
import { View } from 'react-native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { Card } from '~/components';
import {
  getIsRequired,
  useValidation,
  useValidationContext,
  ValidationProvider,
} from '~/components/checks/ValidationProvider';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { detailsCards } from '../rules/places';
import { OrderDetailsScreen } from './OrderDetailsScreen';

const Stack = createStackNavigator();

function Preview() {
  const { enable } = useValidationContext();
  return <Card title="Start" onPress={() => [enable(), navigationRef.navigate(ERoute.ORDER_DETAILS)]} />;
}

const ManyImages = () => <View style={{ height: 2000 }} />;

function ReadingsCard() {
  const result = useValidation({
    key: 'Readings',
    isMandatory: () => true,
    validation: () => ({ isValid: false }),
  });
  return <Card title="Readings" required={getIsRequired(result)} />;
}

async function openInWork() {
  const app = await startWithOrder({});
  onTestFinished(() => app.stop());
  await app.store.dispatch.status.changeStatus({ status: 'IN_PROGRESS', id: 'pump-ada' });
  show(
    <Provider store={app.store}>
      <ValidationProvider>
        <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
          <Stack.Navigator>
            <Stack.Screen name={ERoute.ORDER} component={Preview} />
            <Stack.Screen name={ERoute.ORDER_DETAILS} component={OrderDetailsScreen} />
          </Stack.Navigator>
        </NavigationContainer>
      </ValidationProvider>
    </Provider>,
  );
  await page.getByText('Start').click();
  return { ...app, getStatus: () => app.store.getState().status['pump-ada']?.MobileStatus };
}

test('"Continue" goes on with the work if the office has set the order back to "Open"', async () => {
  const { device, sync, getStatus } = await openInWork();
  await sync();
  const { records } = device.cloud;
  records.put('Status', { ...records.get('Status', 'pump-ada'), MobileStatus: 'OPEN' });
  await sync();
  expect(getStatus()).toBe('OPEN');
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect.poll(getStatus).not.toBe('OPEN');
  expect(getStatus()).toBe('IN_PROGRESS');
});

test("scrolls to the card with missing data, and doesn't change the status", async () => {
  detailsCards.register({
    ImagesCard: { isShown: () => true, Card: ManyImages },
    DocumentsCard: { isShown: state => !state.orders.timeType, Card: ReadingsCard },
  });
  const { store, getStatus } = await openInWork();
  await expect.element(page.getByText('Readings')).not.toBeInViewport();
  await page.getByRole('button', { name: 'finish' }).click();
  await expect.element(page.getByText('Readings')).toBeInViewport();
  await expect.element(page.getByRole('button', { name: 'finish' })).toBeVisible();
  expect(getStatus()).toBe('IN_PROGRESS');

  // Hidden cards don't prevent the change.
  store.dispatch.orders.setTimeType('OTHERS');
  await expect.element(page.getByText('Readings')).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'finish' }).click();
  await expect.poll(getStatus).toBe('FINISHED');
});
