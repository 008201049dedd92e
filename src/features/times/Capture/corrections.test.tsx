import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { Provider } from 'react-redux';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Api } from '~/core/api';
import { Alert } from '~/kit';
import { setSelection } from '~/models/orders/selection';
import { navigationRef } from '~/routing/navigationRef';
import type { ParamList } from '~/routing/RouteParams';
import { ERoute, type RecordOf, TimeConfirmationField } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { OwnTimeScreen } from './OwnTimeScreen';

type Time = RecordOf<'TimeConfirmation'>;

const { TIMES, TIME_CONFIRMATION_EDIT_FORM } = ERoute;
const { TIME_FIELD_DROPDOWN, TIME_FIELD_RANGE } = TimeConfirmationField;
const Stack = createStackNavigator<ParamList>();

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const at = (text: string) => new Date(`2026-03-${text.replace(' ', 'T')}`).getTime();

/** Opens an empty screen. The settings of the orders tell how the amount of each activity is entered. */
async function start(times: Time[] = []) {
  const Types = [
    { Key: '1', Type: TIME_FIELD_RANGE },
    { Key: '5', Type: TIME_FIELD_DROPDOWN },
  ];
  app = await startWithOrder({
    WorkOrderSettings: [
      {
        WorkOrderSettingsId: 'repairs',
        Organizations: ['north'],
        RelevantOrderTypes: ['REPAIR'],
        TimeConfirmation: { Types },
      },
    ],
    ActivityType: Types.map(({ Key }) => ({ ActivityTypeId: Key, Unit: 'MIN' })),
    TimeConfirmation: times,
  });
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
          <Stack.Screen name={TIMES}>{() => null}</Stack.Screen>
          <Stack.Screen name={TIME_CONFIRMATION_EDIT_FORM} component={OwnTimeScreen} />
        </Stack.Navigator>
        <Alert />
      </NavigationContainer>
    </Provider>,
  );
  await expect.poll(getRoute).toBe(TIMES);
}

const getRoute = () => navigationRef.getCurrentRoute()?.name;
const field = (name: string) => page.getByRole('combobox', { name });

async function pick(name: string, hour: string) {
  await field(name).click();
  await page.getByRole('listbox', { name: 'Hours' }).getByRole('option', { name: hour }).click();
  await userEvent.keyboard('{Escape}');
}

async function save() {
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(getRoute).toBe(TIMES);
}

test('a rejected time is corrected after its order has left the device', async () => {
  const rejected = {
    OrderId: 'gone',
    WorkOrderSchedulingAssignmentId: 'gone-ada',
    UserId: 'ada@example.com',
    Unit: 'MIN',
    ChangeControl: { Status: 'REJECTED', TimeStamp: 1, UserId: 'ada@example.com' },
  };
  const [work, rest] = [at('05 08:00'), at('05 00:00')];
  await start([
    {
      ...rejected,
      TimeConfirmationId: 'work',
      ActivityType: '1',
      StartDate: work,
      EndDate: at('05 10:00'),
      Duration: '120',
    },
    {
      ...rejected,
      TimeConfirmationId: 'rest',
      ActivityType: '5',
      StartDate: rest,
      EndDate: rest + 1,
      Duration: '90',
    },
  ]);
  // "My times" has no open order.
  setSelection();
  await app.store.dispatch.times.getTimeRange(work);

  navigationRef.navigate(TIME_CONFIRMATION_EDIT_FORM, { timeId: 'work' });
  await expect.element(field('From 08:00')).toBeVisible();
  await pick('Till 10:00', '09');
  await save();
  navigationRef.navigate(TIME_CONFIRMATION_EDIT_FORM, { timeId: 'rest' });
  await pick('01:30', '02');
  await save();
  expect(Object.fromEntries((await Api.get('TimeConfirmation')) ?? [])).toMatchObject({
    work: { StartDate: work, EndDate: at('05 09:00'), Duration: '60', OrderId: 'gone' },
    rest: { StartDate: rest, EndDate: rest + 1, Duration: '120' },
  });
});
