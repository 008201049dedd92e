/*
 * Tests order cards in a browser, against an app that is started anew for each test with the demo
 * records as its cloud. The full sync before each test fills the store that the cards read from.
 * The tests then read the words on a card, press its parts, or change the store and the cloud
 * records, and wait for the card to follow.
 */
import { NavigationContainer } from '@react-navigation/native';
import type { ComponentProps } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ESync } from '~/core/sync';
import type { RecordOf } from '~/schema';
import { demo } from '~host/demo';
import { orderId, partId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { Modal } from '../overlays/Modal';
import { OrderCard } from './OrderCard';
import { OrderCardView } from './OrderCardView';

const { records } = demo;
/**
 * The assignment that most tests show; the ones with another number need a team or an order in the
 * pool.
 */
const PUMP = partId(4711);
/**
 * Set by beforeEach, so the helpers below can use it only while a test runs.
 */
let app: Awaited<ReturnType<typeof startApp>>;

// Both syncs are awaited, so that no test shows its card before the records have arrived.
beforeEach(async () => {
  const user = records.User?.find(({ Email }) => Email === LENA);
  // Email is given again after the spread, so the user has one even if the demo records hold no
  // match.
  app = await startApp({ user: { ...user, Email: LENA }, cloud: { records } });
  await app.store.dispatch.app.syncApp();
  await app.store.dispatch.app.syncAppData(ESync.FULL);
});
afterEach(() => app.stop());

/**
 * The caller's props come after the default onPress, so a test can put a spy in its place.
 */
const showCard = (props: ComponentProps<typeof OrderCard>) =>
  show(
    <Provider store={app.store}>
      <NavigationContainer>
        <OrderCard onPress={() => undefined} {...props} />
        <Modal />
      </NavigationContainer>
    </Provider>,
  );

/** The words that can be read on the card, less icons and dates. */
const getWords = () =>
  [...page.getByRole('link').element().querySelectorAll('*')]
    .map(element => (element.children.length ? '' : element.textContent))
    .filter(text => /\w/.test(text) && !/^\d\d\.\d\d\./.test(text))
    .join(' | ');

// Each case compares all the words in the order of the document, so a part that is added, missing
// or moved makes it fail. The dates themselves are filtered out but their captions aren't:
// "Planned Start" is what shows that a pair of dates was drawn.
test.each([
  {
    what: 'all that the settings let it',
    props: { assignmentId: PUMP },
    words:
      'PM01 | 4711 | Available | Urgent | Open | Pump leaks in the boiler room | Replace the shaft seal | 10 | ' +
      'TH-BOILER-ROOM | Boiler room | TH-PUMP-3 | Circulation pump 3 | Lindholm Town Hall | ' +
      'Marktplatz 1, Kiel, DE, 24103 | Preferred Start | Preferred End | Planned Start | Planned End | ' +
      'Side door, ring twice | Full service',
  },
  {
    what: 'less in a calendar',
    props: { assignmentId: PUMP, disableAdditionalInformation: true },
    words:
      'PM01 | 4711 | Available | Urgent | Open | Pump leaks in the boiler room | Replace the shaft seal | 10 | ' +
      'Side door, ring twice | Full service',
  },
  {
    what: 'no dates that the office has stored as 0',
    props: { assignmentId: PUMP },
    // The preferred dates are read from the order and the planned ones are handed to the card
    // beside it, so both records get 0. Each is copied with its other fields, so that nothing else
    // on the card changes.
    prepare: () => {
      const { orders, workOrderSchedulingAssignment } = app.store.getState();
      const none = { StartDate: 0, EndDate: 0 };
      const order = orderId(4711);
      app.store.dispatch.orders.addOrders({ [order]: { ...orders.byId[order], ...none } });
      app.store.dispatch.workOrderSchedulingAssignment.addAssignments({
        [PUMP]: { ...workOrderSchedulingAssignment.byId[PUMP], ...none },
      });
    },
    words:
      'PM01 | 4711 | Available | Urgent | Open | Pump leaks in the boiler room | Replace the shaft seal | 10 | ' +
      'TH-BOILER-ROOM | Boiler room | TH-PUMP-3 | Circulation pump 3 | Lindholm Town Hall | ' +
      'Marktplatz 1, Kiel, DE, 24103 | Side door, ring twice | Full service',
  },
  {
    what: 'no dates of an order that waits for somebody',
    props: { assignmentId: partId(4731) },
    words:
      'PM01 | 4731 | Pool | Normal | Open | Well pump 2 is louder than usual | Check the bearings | 10 | ' +
      'WW-HALL | Pump hall | WW-PUMP-2 | Well pump 2 | Schwentine Waterworks | Am Wehr 2a, Kiel, DE, 24149',
  },
  {
    what: 'only what the order is, without settings, and how many tasks it has where they go together',
    props: { assignmentId: PUMP },
    // With no settings, only type, number, tasks and title remain. ORDER_LEVEL turns the tasks
    // into a tag, where "10 +1" stands for the first task's number and one more task.
    prepare: () => {
      app.store.dispatch.workOrderSettings.setWorkOrderSettings({});
      app.store.dispatch.globalSettings.setGlobalSettings({ all: { AssessmentType: 'ORDER_LEVEL' } });
    },
    words: 'PM01 | 4711 | 10 +1 | Pump leaks in the boiler room',
  },
])('a card shows $what', async ({ props, prepare, words }) => {
  // Runs before the card is shown, so that its first render already sees the changed store.
  prepare?.();
  showCard(props);
  // Polled because getWords reads the document directly and throws while there is no card yet.
  await expect.poll(getWords).toBe(words);
});

// A narrow card has the same effect as large letters. Two dates want 120 each and a gap of 16,
// together 256, which is more than the 240 of the whole card, so they have to wrap.
test('the dates stay on a card that large letters leave little room', async () => {
  showCard({ assignmentId: PUMP, style: { width: 240 } });
  const card = page.getByRole('link');
  await expect.element(card.getByText('Planned End')).toBeVisible();
  const getRight = (element: Element) => element.getBoundingClientRect().right;
  // Compares the text that reaches furthest to the right, so a single one that sticks out of the
  // card is enough to fail.
  const texts = [...card.element().querySelectorAll('[dir=auto]')];
  expect(Math.max(...texts.map(getRight))).toBeLessThan(getRight(card.element()));
});

test('a press on the pictures of a team shows its members, and one beside them opens the order', async () => {
  const onPress = vi.fn();
  showCard({ assignmentId: partId(4712), onPress });
  const card = page.getByRole('link');
  const picture = card.getByRole('img', { name: 'Jonas Weber' });
  await expect.element(picture).toBeVisible();
  // Positions count from the top left corner of the card. The first press lands at the lower
  // right, beside the pictures. The second lands 4 pixels above the bottom edge, below the
  // pictures but still in the margin that touchTarget adds around them.
  const { clientWidth: width, clientHeight: height } = card.element();
  await card.click({ position: { x: width - 20, y: height - 20 } });
  expect(onPress).toHaveBeenCalledOnce();
  // A finger may miss them by a little.
  await card.click({ position: { x: 20, y: height - 4 } });
  await expect.element(page.getByRole('dialog', { name: 'Team Members' })).toBeVisible();
  // Still one call: the press that showed the members must not open the order as well.
  expect(onPress).toHaveBeenCalledOnce();
});

test('the card of the selected order is marked, and its content is not drawn again for that', async () => {
  const readTitle = vi.fn(() => 'Pump leaks');
  // The getter counts how often the title is read. OrderCardView reads it whenever it draws the
  // content, so a read after the selection would mean that more than the frame was drawn again.
  const order = {
    get Title() {
      return readTitle();
    },
  };
  show(
    <Provider store={app.store}>
      <OrderCardView wosaId={PUMP} order={order} onPress={() => undefined} />
    </Provider>,
  );
  const card = page.getByRole('link');
  await expect.element(card).not.toHaveAttribute('aria-current');
  // Forgets the reads of the first render, so that only those caused by the selection count.
  readTitle.mockClear();
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId(PUMP);
  await expect.element(card).toHaveAttribute('aria-current', 'true');
  expect(readTitle).not.toHaveBeenCalled();
});

test('an order can be rejected and passed on as soon as a sync brings the right to it', async () => {
  const { cloud } = app.device;
  const role = cloud.records.get('RoleAssignment', 'TECHNICIAN');
  // Replaces the permissions of the role in the cloud and syncs, which is how a changed right gets
  // to the app. The other fields of the role stay.
  const sync = async (Permissions: RecordOf<'RoleAssignment'>['Permissions']) => {
    cloud.records.put('RoleAssignment', { ...role, Permissions });
    await app.store.dispatch.app.syncApp();
    await app.store.dispatch.app.syncAppData(ESync.FULL);
  };
  await sync([]);
  showCard({ assignmentId: PUMP });
  // Waits for the card first, since the check for a missing button would also pass on a page that
  // is still empty.
  await expect.element(page.getByRole('link')).toBeVisible();
  const more = page.getByRole('button', { name: 'More' });
  await expect.element(more).not.toBeInTheDocument();
  await sync(role?.Permissions);
  await more.click();
  await expect.element(page.getByRole('menuitem', { name: 'Reassign' })).toBeVisible();
  // What is being typed stays, whatever the next sync brings.
  await page.getByRole('menuitem', { name: 'Reject' }).click();
  const reason = page.getByRole('dialog').getByRole('textbox');
  await userEvent.fill(reason, 'No ladder');
  // Takes the right away while the dialog is open. The menu has to go, but the dialog stays
  // because OrderCard doesn't tie it to the permission.
  await sync([]);
  await expect.element(more).not.toBeInTheDocument();
  await expect.element(reason).toHaveValue('No ladder');
});

/**
 * Picks the comments that a rejection stores, so that others in the cloud don't disturb the count.
 */
const isRejection = ({ CommentType }: RecordOf<'Comment'>) => CommentType === 'REJECTED';

test('a rejection needs a reason, which outlasts a failure and is stored once', async () => {
  showCard({ assignmentId: PUMP });
  await page.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Reject' }).click();
  const dialog = page.getByRole('dialog');
  const reject = () => dialog.getByRole('button', { name: 'Reject' }).click();
  // The first try has no reason, so the dialog must stay open and ask for one.
  await reject();
  await expect.element(dialog.getByText('Required field')).toBeVisible();

  await userEvent.fill(dialog.getByRole('textbox'), 'The van has no ladder.');
  // Storing fails from here until the set is cleared. The test expects an error report and the
  // typed reason still in its field.
  app.device.broken.add('insertOrUpdateBusinessObject');
  await reject();
  await expect.poll(() => app.reports.at(-1)?.kind).toBe('error');
  await expect.element(dialog.getByRole('textbox')).toHaveValue('The van has no ladder.');

  app.device.broken.clear();
  // Emptied in place, so that the comparison below sees only what the second try reports.
  app.reports.length = 0;
  await reject();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(app.reports).toEqual([{ kind: 'info', text: 'notifications:status.changed' }]);
  // The cloud takes the order back at once.
  await expect.poll(() => app.store.getState().workOrderSchedulingAssignment.byId[PUMP]).toBeUndefined();
  // Matching against a list of one also checks its length: a comment left behind by the failed try
  // would make two and fail.
  await expect
    .poll(() => app.device.cloud.records.list('Comment').filter(isRejection))
    .toMatchObject([{ Text: 'The van has no ladder.', WorkOrderSchedulingAssignmentId: PUMP }]);
});
