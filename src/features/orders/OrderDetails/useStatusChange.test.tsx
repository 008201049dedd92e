import { NavigationContainer } from '@react-navigation/native';
import { useEffect } from 'react';
import { Provider, useSelector } from 'react-redux';
import { afterEach, expect, test } from 'vitest';
import { ValidationProvider } from '~/components/checks/ValidationProvider';
import { Api, save } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { toBookedTimer } from '~/models/orders/inWork/time';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, EStagedProductMode } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { selectIsStaged } from '../../products/models/orderParts';
import { gates } from '../rules/places';
import { useStatusChange } from './useStatusChange';

const { ORDER_DETAILS, PRODUCTS_FORM, CONTENT_FORM, COMMENTS, TIME_CAPTURE_MODAL: TIME } = ERoute;
const Stack = createStackNavigator();

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

let runChange: ReturnType<typeof useStatusChange>['runChange'];
function Details() {
  runChange = useStatusChange().runChange;
  return null;
}

/**
 * A form that asks before it closes while it has unsaved input. A form for spare parts does so while some are staged.
 */
function Form({ isStaging }: { isStaging: boolean }) {
  const { onGoBack } = useNavigation();
  const hasStaged = useSelector(selectIsStaged);
  const isHeld = !isStaging || hasStaged;
  useEffect(
    () => onGoBack(({ preventDefault }) => log.push(preventDefault ? 'asked' : 'closed'), isHeld),
    [onGoBack, isHeld],
  );
  return null;
}
let log: string[];

async function openOrder(beside?: ERoute) {
  log = [];
  app = await startWithOrder({
    MobileSettings: [
      {
        MobileSettingsId: 'all',
        Organizations: ['north'],
        AutoTimeConfirmationCreation: { IsVisible: true },
      },
    ],
  });
  const { products, status } = app.store.dispatch;
  await status.changeStatus({ id: 'pump-ada', status: 'IN_PROGRESS' });
  const seal = { productId: 'seal', storageLocation: 'VAN', quantity: 1 };
  await products.addStaged({ entries: [{ ...seal, mode: EStagedProductMode.ADD, cloudId: '' }] });
  show(
    <Provider store={app.store}>
      <ValidationProvider>
        <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
          <Stack.Navigator>
            <Stack.Screen name={ORDER_DETAILS} component={Details} />
            <Stack.Screen name={PRODUCTS_FORM}>{() => <Form isStaging />}</Stack.Screen>
            <Stack.Screen name={CONTENT_FORM}>{() => <Form isStaging={false} />}</Stack.Screen>
            <Stack.Screen name={COMMENTS}>{() => null}</Stack.Screen>
            <Stack.Screen name={TIME}>{() => null}</Stack.Screen>
          </Stack.Navigator>
        </NavigationContainer>
      </ValidationProvider>
    </Provider>,
  );
  await expect.poll(open).toEqual([ORDER_DETAILS]);
  if (beside) navigationRef.navigate(beside as never);
}

const open = () => navigationRef.getRootState()?.routes.map(({ name }) => name);
const getStatus = () => app.store.getState().status['pump-ada']?.MobileStatus;
const countParts = async () => (await Api.get('ProductConfirmation'))?.size;

test.each<[string, ERoute, string[], number, string, ERoute[]]>([
  [
    'stores staged parts, and then closes their form',
    PRODUCTS_FORM,
    ['closed'],
    1,
    'PAUSED',
    [ORDER_DETAILS],
  ],
  [
    'asks first if a form has other unsaved input',
    CONTENT_FORM,
    ['asked'],
    0,
    'IN_PROGRESS',
    [ORDER_DETAILS, CONTENT_FORM],
  ],
  ['closes other screens', COMMENTS, [], 1, 'PAUSED', [ORDER_DETAILS]],
])('a status change %s', async (_, beside, expected, parts, status, routes) => {
  await openOrder(beside);
  await app.store.dispatch.time.stopTime();
  await expect.poll(open).toEqual([ORDER_DETAILS, beside]);
  await runChange('PAUSED');
  expect([log, await countParts(), getStatus(), open()]).toEqual([expected, parts, status, routes]);
});

test('an order is only finished once the parts are back that were staged when the phone ended the app', async () => {
  await openOrder();
  await app.store.dispatch.time.stopTime();
  const draft = { name: 'parts pump-ada', input: { entries: [], forms: [], stored: {} } };
  await GlobalContext.write('drafts~ada@example.com', [draft]);
  await runChange('FINISHED');
  expect([open(), getStatus()]).toEqual([[ORDER_DETAILS, PRODUCTS_FORM], 'IN_PROGRESS']);
  await runChange('FINISHED');
  expect(getStatus()).toBe('FINISHED');
});

interface TimeForm {
  resolve(): void;
  reject(): void;
}

function closeTimeForm(answer: (form: TimeForm) => void) {
  answer(navigationRef.getCurrentRoute()?.params as TimeForm);
  navigationRef.goBack();
}

test.each<[string, (form: TimeForm) => void, string, (began: number) => number | undefined]>([
  ['is stored once the time is booked', form => form.resolve(), 'PAUSED', () => undefined],
  ['ends when the user cancels the booking', form => form.reject(), 'IN_PROGRESS', began => began],
  ['ends when the form is closed without an answer', () => undefined, 'IN_PROGRESS', began => began],
])('a status change %s', async (_, answer, status, since) => {
  await openOrder();
  const { timestamp = 0 } = app.store.getState().time;
  const change = runChange('PAUSED');
  await expect.poll(open).toEqual([ORDER_DETAILS, TIME]);
  closeTimeForm(answer);
  await change;
  expect([getStatus(), app.store.getState().time.timestamp]).toEqual([status, since(timestamp)]);
});

test('if the user cancels the change after booking time, the timer continues from the end of that time', async () => {
  await openOrder();
  gates.register({ times: () => ({ name: COMMENTS }) });
  const change = runChange('FINISHED');
  await expect.poll(open).toEqual([ORDER_DETAILS, TIME]);
  await save(await toBookedTimer(5000));
  closeTimeForm(form => form.resolve());
  await expect.poll(open).toEqual([ORDER_DETAILS, COMMENTS]);
  expect(app.store.getState().time.timestamp).toBeUndefined();
  navigationRef.goBack();
  await change;
  expect(app.store.getState().time.timestamp).toBe(5000);
  expect(await GlobalContext.read('timer')).toMatchObject({ timestamp: 5000, status: 'IN_PROGRESS' });
});

test('a second try right after the booking asks for no further time', async () => {
  await openOrder();
  gates.register({ times: () => ({ name: COMMENTS }) });
  const change = runChange('FINISHED');
  await expect.poll(open).toEqual([ORDER_DETAILS, TIME]);
  await save(await toBookedTimer(Date.now()));
  closeTimeForm(form => form.resolve());
  await expect.poll(open).toEqual([ORDER_DETAILS, COMMENTS]);
  navigationRef.goBack();
  await change;
  await expect.poll(() => runChange('PAUSED').then(getStatus)).toBe('PAUSED');
  expect(open()).toEqual([ORDER_DETAILS]);
});

test.each([
  ['paused on another device', 'PAUSED'],
  ['set back by the office', 'OPEN'],
] as const)('"Continue" goes on with an order that was %s', async (_, status) => {
  await openOrder();
  await app.store.dispatch.time.holdTime();
  await app.store.dispatch.status.storeStatus({ id: 'pump-ada', status });
  const { byId } = app.store.getState().workOrderSchedulingAssignment;
  const part = { ...byId['pump-ada'], IsSplit: true, GroupId: 'pump' };
  app.store.dispatch.workOrderSchedulingAssignment.addAssignments({ 'pump-ada': part });
  // A colleague has begun another part of the order meanwhile.
  app.device.cloud.refuse = { 'start-split-wosa': 409 };
  await runChange('PAUSED');
  expect(getStatus()).toBe(status);

  app.device.cloud.refuse = {};
  await runChange('PAUSED');
  expect([getStatus(), open()]).toEqual(['IN_PROGRESS', [ORDER_DETAILS]]);
  expect(app.store.getState().time.wosaId).toBe('pump-ada');
});
