/*
 * Renders the card and the list of times on one screen, over one store, and moves the clock past
 * midnight while both stay mounted. This shows that each of them takes up the new day without
 * being opened again or loading its data anew.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ValidationProvider } from '~/components/checks/ValidationProvider';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { TimeConfirmationListScreen } from '../List/TimeConfirmationListScreen';
import { TimeConfirmation } from './TimeConfirmation';

const Stack = createStackNavigator();

const CardAndList = () => (
  <>
    <TimeConfirmation />
    <TimeConfirmationListScreen />
  </>
);

test('on the next day, the time of an open order is no longer that of today', async () => {
  // Months count from zero, so this is 30 April at 23:00. Only Date is faked; real timers keep
  // running, which the polling below depends on.
  vi.useFakeTimers({ now: new Date(2026, 3, 30, 23), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const app = await startWithOrder({
    TimeConfirmation: [
      {
        TimeConfirmationId: 'work',
        OrderId: 'pump',
        WorkOrderSchedulingAssignmentId: 'pump-ada',
        Duration: '40',
        Unit: 'MIN',
        StartDate: Date.now(),
      },
    ],
  });
  onTestFinished(() => app.stop());
  await app.store.dispatch.timeConfirmations.getTimeConfirmations();
  show(
    <Provider store={app.store}>
      <ValidationProvider>
        <NavigationContainer documentTitle={{ enabled: false }}>
          <Stack.Navigator>
            <Stack.Screen name={ERoute.TIME_CONFIRMATION_LIST} component={CardAndList} />
          </Stack.Navigator>
        </NavigationContainer>
      </ValidationProvider>
    </Provider>,
  );
  // One match comes from the row in the card, the other from the list. The card has no "Total" row
  // yet, because all 40 minutes are of today.
  const today = page.getByText('Today');
  await expect.poll(() => today.elements()).toHaveLength(2);
  vi.setSystemTime(new Date(2026, 4, 1, 7));
  // Moving the clock renders nothing by itself. The return of the app to the foreground is what
  // makes the components look at the day again.
  app.device.tell('onAppStateChange', 'active');
  await expect.element(page.getByText('Yesterday')).toBeVisible();
  // Today's sum is now 0 and the total still 40. They differ, so the card swaps its first row for
  // this one.
  await expect.element(page.getByText('Total')).toBeVisible();
  await expect.element(today).not.toBeInTheDocument();
});
