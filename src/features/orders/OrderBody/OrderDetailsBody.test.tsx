/*
 * Draws the body of an order in a browser and compares the texts on the page with what the
 * settings and records call for. openOrder builds the app from one rich order, and each test
 * varies the settings, the order or the registered cards. Some tests watch when cards are drawn,
 * others what is drawn, and the last changes records in the cloud and waits for the open page to
 * follow. Since the registry of cards outlives a test, those that add cards take them out again.
 */
import { NavigationContainer } from '@react-navigation/native';
import { View } from 'react-native';
import { Provider, useSelector } from 'react-redux';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Text } from '~/components';
import { ValidationProvider } from '~/components/checks/ValidationProvider';
import { Modal } from '~/components/overlays/Modal';
import type { RootState } from '~/core/store';
import { getLocaleOverrides } from '~/i18n';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import '~/features/tickets/routes';
import { ERoute, type KindName, type RecordOf } from '~/schema';
import { getFirstPicture } from '~tests/firstPicture';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { orderScreens } from '../routes';
import { type DetailsCard, detailsCards } from '../rules/places';
import { OrderDetailsBody } from './OrderDetailsBody';

/**
 * openOrder sets this and the hook below stops it, so each test has to open an order.
 */
let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const Stack = createStackNavigator();

/** Opens an order with many details. The settings decide which of them are shown. */
async function openOrder(settings: RecordOf<'WorkOrderSettings'>, more: RecordOf<'WorkOrder'> = {}) {
  const north = { OrganizationId: 'north' };
  const field = { ObjectType: 'WorkOrder', IsActive: true };
  // Some records are left out on purpose: the assignment names the task pump-0020 and a third team
  // member, but neither has a record. The numbers have leading zeros, which the screen drops. The
  // start date names no time zone, so it reads 08:30 wherever the test runs.
  app = await startWithOrder({
    WorkOrderSettings: [
      {
        WorkOrderSettingsId: 'repairs',
        Organizations: ['north'],
        RelevantOrderTypes: ['REPAIR'],
        ...settings,
      },
    ],
    WorkOrder: [
      {
        ...north,
        OrderId: 'pump',
        ExternalId: '000123',
        OrderTypeId: 'REPAIR',
        Title: 'Mend the pump',
        Description: 'It leaks.\n\nThe porter has the key.',
        PriorityId: 'HIGH',
        AddressId: 'dock',
        AssetLocationId: 'cellar',
        ExtensionFieldOne: ['Ring twice'],
        ExtensionFieldTwo: [],
        ...more,
      },
    ],
    WorkOrderTask: [
      {
        TaskId: 'pump-0010',
        OrderId: 'pump',
        TaskCounter: '0010',
        Title: 'Seal',
        Description: 'Use the grey one.',
      },
    ],
    WorkOrderSchedulingAssignment: [
      {
        ...north,
        WorkOrderSchedulingAssignmentId: 'pump-ada',
        OrderId: 'pump',
        UserId: 'grace@example.com',
        AdditionalUserIds: ['ada@example.com', 'nobody@example.com'],
        TaskIds: ['pump-0020', 'pump-0010'],
        StartDate: new Date('2030-05-17T08:30').getTime(),
      },
    ],
    User: [{ Email: 'grace@example.com', FirstName: 'Grace', LastName: 'Hopper' }],
    Priority: [{ PriorityId: 'HIGH', Color: '#AA0000', Descriptions: [{ Language: 'EN', Text: 'High' }] }],
    Ticket: [{ TicketId: 'leak', Title: 'Water on the floor' }],
    Address: [{ AddressId: 'dock', Street: 'Dock Road' }],
    Asset: [{ AssetId: 'cellar', ExternalId: '0042', Title: 'Pump cellar', Type: 'LOCATION' }],
    ExtensionField: [
      {
        ...field,
        ExtensionFieldId: 'WorkOrder~ExtensionFieldOne',
        Property: 'ExtensionFieldOne',
        Type: 'TEXT',
        Title: [{ Text: 'Access' }],
      },
      {
        ...field,
        ExtensionFieldId: 'WorkOrder~ExtensionFieldTwo',
        Property: 'ExtensionFieldTwo',
        Type: 'MULTI_SELECTION',
        Title: [{ Text: 'Contract' }],
      },
    ],
  });
  // The body is drawn without the order screen, which would start the loading, so the assets are
  // fetched here.
  await app.store.dispatch.assets.getWorkAssets();
  show(
    <Provider store={app.store}>
      <ValidationProvider>
        <NavigationContainer documentTitle={{ enabled: false }}>
          <Stack.Navigator>
            <Stack.Screen name={ERoute.ORDER}>{() => <OrderDetailsBody isLocked />}</Stack.Screen>
            <Stack.Screen name={ERoute.TASK} component={orderScreens.TASK} />
            <Stack.Screen name={ERoute.ORDER_DESCRIPTION} component={orderScreens.ORDER_DESCRIPTION} />
          </Stack.Navigator>
          <Modal />
        </NavigationContainer>
      </ValidationProvider>
    </Provider>,
  );
  // Once the first card is there, the tests can begin to look at the page.
  await expect.element(page.getByText('Order Information')).toBeVisible();
}

const on = { IsVisible: true };
/**
 * One extension field can be edited, the other is only visible. Tickets aren't enabled here; the
 * test that needs them adds them.
 */
const everything: RecordOf<'WorkOrderSettings'> = {
  WorkOrderDetails: {
    Fields: ['ADDRESS', 'PRIORITY', 'PLANNED_START_END_DATE'].map(Key => ({ Key, ...on })),
  },
  WorkOrderTask: on,
  Asset: { ...on, IsAsset: true },
  ExtensionField: {
    'WorkOrder~ExtensionFieldOne': { ...on, IsEditable: true },
    'WorkOrder~ExtensionFieldTwo': on,
  },
};

/** All texts on the screen, without the icons. */
const texts = () =>
  Array.from(document.querySelectorAll('[dir]:not([aria-hidden])'), ({ textContent }) => textContent)
    .filter(Boolean)
    .join(' | ');

/**
 * The card throws as long as this answers true, so a test can repair it while it is on the page.
 */
const hasFailed = vi.fn(() => true);
function Links() {
  if (hasFailed()) throw new Error('No links.');
  return <Text>Manual</Text>;
}

test('a card that fails leaves the others', async () => {
  detailsCards.register({ LinksCard: { isShown: () => true, Card: Links } });
  // Registering undefined takes the card out, or the tests after this one would draw it as well.
  onTestFinished(() => detailsCards.register({ LinksCard: undefined }));
  await openOrder(everything);
  await expect
    .poll(() => app.device.errors.join())
    .toContain('Cannot draw a card of the order pump: No links.');
  // The repair comes before the press, since the press makes the card draw again.
  hasFailed.mockReturnValue(false);
  await page.getByText("This can't be shown.").click();
  await expect.element(page.getByText('Manual')).toBeVisible();
});

const places = ['CommentsCard', 'ChecklistsCard', 'ProductsCard', 'LinksCard', 'ImagesCard', 'ToolsCard'];

function fillPlaces(Card: DetailsCard['Card']) {
  // Puts the same card in all six places. Called without a card, it empties them again.
  const fill = (card?: DetailsCard) =>
    detailsCards.register(Object.fromEntries(places.map(place => [place, card])));
  fill({ isShown: () => true, Card });
  onTestFinished(() => fill());
}

const countParts = () => page.getByTestId('part').elements().length;

test('first draws the cards that fill the screen, and then those below it', async () => {
  fillPlaces(() => <View testID="part" style={{ height: 100 }} />);
  // Watching begins before the order is opened, or the first picture would be missed.
  const firstPicture = getFirstPicture('[data-testid=part]');
  await openOrder({});
  // The last card of the first picture must begin above the lower edge of the window and reach it.
  // In a window 720 high, with the first card at 300 and no gaps, that is the fifth, from 700 to
  // 800. The sixth would begin below the edge and has to come later.
  const last = (await firstPicture).at(-1);
  expect(last?.top).toBeLessThan(innerHeight);
  expect(last?.bottom).toBeGreaterThanOrEqual(innerHeight);
  await expect.poll(countParts).toBe(places.length);
});

test('the cards below the screen come soon, although a sync changes the store all the time', async () => {
  fillPlaces(() => {
    // Reading the date of the sync makes each card draw again whenever it changes. With at least
    // 10 ms for each, the six cards need longer than the 10 ms between two changes.
    useSelector(({ app }: RootState) => app.syncDate);
    // As on a cheap phone.
    for (const begin = performance.now(); performance.now() - begin < 10; );
    return <View testID="part" style={{ height: 400 }} />;
  });
  let answers = 0;
  // The counter makes each date a new one, since an equal value would redraw nothing. The first
  // ticks may come before there is an app.
  const sync = setInterval(() => app?.store.dispatch.app.setSyncDate(++answers), 10);
  onTestFinished(() => clearInterval(sync));
  await openOrder({});
  // Drawing that starts over with each change could miss this limit.
  await expect.poll(countParts, { timeout: 3000 }).toBe(places.length);
});

test('shows the cards and fields that the settings enable, without empty ones', async () => {
  await openOrder(everything);
  await expect.element(page.getByText('Ring twice')).toBeVisible();
  // Comparing the whole page also catches a card too many or in the wrong place. The tasks come in
  // the order of their counters, 10 before 20, although the assignment lists them the other way
  // round. The task without a record is named after its number, and the empty choice shows a dash.
  expect(texts()).toBe(
    [
      'Order Information | Edit | ID | 123 | Title | Mend the pump | Type | REPAIR | Priority | High',
      'Assignment | 17/05/2030 - 08:30 | Access | Ring twice | Contract | -',
      'Address | Street | Dock Road',
      'Team Members | GH | Grace Hopper | Team Lead | A | ada@example.com | Click here to see all (3)',
      'Description | It leaks. The porter has the key.',
      'Asset | 42 | Pump cellar',
      'Tasks | 10 | Seal | 20 | Task 0020',
    ].join(' | '),
  );
  // An empty choice has a chip, too.
  const dash = page.getByText('-', { exact: true }).element();
  // The element around the dash is the chip, known by its round corners.
  expect(getComputedStyle(dash.parentElement as Element).borderRadius).toBe('16px');
});

test('shows only basic fields without settings, and no planned start for a pool order', async () => {
  await openOrder(
    { WorkOrderDetails: { Fields: [{ Key: 'PLANNED_START_END_DATE', ...on }] } },
    { IsPoolOrder: true },
  );
  // The team follows directly on the type, so there is no priority, address or planned start in
  // between, although the settings enable the start.
  expect(texts()).toMatch(
    /^Order Information \| ID \| 123 \| Title \| Mend the pump \| Type \| REPAIR \| Team Members/,
  );
  // The end of the pattern makes sure that no card for assets or tasks follows.
  expect(texts()).toMatch(/Description \| It leaks. The porter has the key.$/);
});

test('opens a task, the whole description and the list of the team', async () => {
  await openOrder(everything);
  const selected = () => app.store.getState().tasks.selectedId;
  await page.getByText('Seal').click();
  await expect.element(page.getByText('Use the grey one.')).toBeVisible();
  expect(selected()).toBe('pump-0010');
  await page.getByText('Cancel').click();
  // Closing the task must also clear its selection in the store.
  await expect.poll(selected).toBe('');

  await page.getByText('Description').click();
  // The whole text keeps the blank line that the card leaves out.
  await expect.element(page.getByText(/It leaks.\n\nThe porter/)).toBeVisible();
  await page.getByText('Cancel').click();

  await page.getByText('Click here to see all (3)').click();
  // The card lists only the leader and the user, so the third member is looked for in the dialog.
  await expect.element(page.getByRole('dialog').getByText('nobody@example.com')).toBeVisible();
});

test('an open order shows what the office changes meanwhile', async () => {
  await openOrder({ ...everything, Ticket: on });
  const { records } = app.device.cloud;
  // Lays the given fields over the record in the cloud and syncs. Nested values are replaced as a
  // whole, not merged. For a key that has no record yet, the fields alone become the new record.
  function change<Name extends KindName>(pool: Name, key: string, fields: RecordOf<Name>) {
    records.put(pool, { ...records.get(pool, key), ...fields } as never);
    return app.sync();
  }
  const changeUser = (fields: RecordOf<'User'>) => change('User', 'ada@example.com', fields);
  const changeTask = (fields: RecordOf<'WorkOrderTask'>) => change('WorkOrderTask', 'pump-0010', fields);
  const nameTicket = (TicketId: string) => change('WorkOrder', 'pump', { TicketId });
  // The order names a ticket one sync before that ticket exists, so the page has to pick it up
  // when it comes.
  async function nameTicketBeforeItArrives() {
    await nameTicket('smoke');
    await change('Ticket', 'smoke', { TicketId: 'smoke', Title: 'Smoke in the cellar' });
  }
  const Settings = { IsUserActive: true, DateFormat: 'YYYY-MM-DD', TimeFormat: 'HH[h]mm' };
  // The steps build on each other and must keep their order. The second renames the task and moves
  // its counter from 0010 to 0030, which puts it behind task 20, and the third looks for the new
  // name. The own texts come after the switch to German because they are written for that language
  // only.
  const steps: [change: () => Promise<unknown>, shown: string][] = [
    [() => changeUser({ Settings }), 'Assignment | 2030-05-17 - 08h30 |'],
    [() => changeTask({ Title: 'Gasket', TaskCounter: '0030' }), '| 20 | Task 0020 | 30 | Gasket'],
    [() => changeTask({ ExtensionFieldOne: ['Upstairs'] }), '| Gasket | Upstairs'],
    [() => change('Priority', 'HIGH', { Descriptions: [{ Text: 'Urgent' }] }), 'Priority | Urgent |'],
    [() => nameTicket('leak'), 'Water on the floor'],
    [() => change('Ticket', 'leak', { Title: 'Water everywhere' }), 'Water everywhere'],
    [nameTicketBeforeItArrives, 'Smoke in the cellar'],
    [() => change('WorkOrderSettings', 'repairs', { Asset: { IsVisible: false } }), 'has the key. | Tasks'],
    [() => changeUser({ Language: 'DE' }), 'Auftragsinformationen'],
    [() => getLocaleOverrides(async () => ownTexts), 'Unser Auftrag'],
  ];
  for (const [change, shown] of steps) {
    await change();
    // Waiting for each text before the next change shows that it was this change that brought it.
    await expect.poll(texts).toContain(shown);
  }
  const task = page.getByRole('button', { name: 'Gasket' });
  await expect.element(task).toBeVisible();
  // The task is looked up as a button, not by its text, so this notices when it can no longer be
  // pressed.
  await changeTask({ Description: '' });
  await expect.element(task).not.toBeInTheDocument();
});

/**
 * The test above may use this although it is defined further down, since the step reads it only
 * when it runs.
 */
const ownTexts = [
  { Language: 'DE', Namespace: 'screensOrderDetails', Resources: { 'card.header': 'Unser Auftrag' } },
];
