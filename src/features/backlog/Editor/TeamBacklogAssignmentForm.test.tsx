/*
 * Runs the assignment editor in a browser, against a started app with a simulated cloud. Each test
 * opens the editor on top of a plain list screen, works with it by its visible labels, and then
 * checks either the records in the cloud or whether the list is visible again. Tests change the
 * cloud directly to play the part of somebody else or of a bad connection.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Text } from '~/kit';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { AssessmentType, ERoute } from '~/schema';
import { demo } from '~host/demo';
import { orderId } from '~host/demo/jobs';
import { MARTA, NORTH } from '~host/demo/people';
import { answerOddly } from '~tests/answerOddly';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { TeamBacklogAssignmentEditor } from './TeamBacklogAssignmentEditor';

const Stack = createStackNavigator();
const ORDER = orderId(7003);

let app: Awaited<ReturnType<typeof startApp>>;
/**
 * A function, so that `expect.poll` reads the records anew on each try until the write has
 * arrived.
 */
const assignments = () =>
  app.device.cloud.records.list('WorkOrderSchedulingAssignment').filter(({ OrderId }) => OrderId === ORDER);
/**
 * Tasks are checkboxes as long as several can be chosen; the selector turns that off for
 * TASK_LEVEL.
 */
const task = (name: string) => page.getByRole('checkbox', { name });

/**
 * Opens the field, takes the first match, since a pattern can fit many days, and presses Escape so
 * that no open list covers the next control.
 */
async function pick(field: string, role: 'button' | 'option', name: string | RegExp) {
  await page.getByRole('combobox', { name: field }).click();
  await page.getByRole(role, { name }).first().click();
  await userEvent.keyboard('{Escape}');
}

/** Presses "Assign", and closes the message if one is expected. */
async function assign(message?: string) {
  await page.getByRole('button', { name: 'Assign', exact: true }).click();
  if (!message) return;
  await expect.element(page.getByText(message)).toBeVisible();
  await page.getByText('Close', { exact: true }).click();
}

beforeEach(async () => {
  app = await startApp({
    user: { Email: MARTA, MainOrganizationId: NORTH },
    cloud: { records: demo.records },
  });
  app.store.dispatch.globalSettings.setGlobalSettings({ all: { AssessmentType: 'PACKAGE_LEVEL' } });
  // The editor shows its form only after a successful read, so the connection has to be there
  // before the screen is.
  await expect.poll(() => app.store.getState().app.hasInternet).toBe(true);
  // 'List' comes first and is therefore the initial screen. Leaving the editor must bring its text
  // back, which `isLeft` checks.
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name="List">{() => <Text>The list</Text>}</Stack.Screen>
          <Stack.Screen name={ERoute.TEAM_BACKLOG_ASSIGNMENT} component={TeamBacklogAssignmentEditor} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  // The tests navigate through the ref, which can't handle an action before the container is
  // ready.
  await expect.poll(() => navigationRef.isReady()).toBe(true);
});
afterEach(() => app.stop());

const open = (params: object = {}) =>
  navigationRef.dispatch({
    type: 'NAVIGATE',
    payload: { name: ERoute.TEAM_BACKLOG_ASSIGNMENT, params: { orderId: ORDER, ...params } },
  });

/** Opens a new assignment, with a task and a start. */
async function fill() {
  open();
  await task('Replace the seals').click();
  await pick('Start Date', 'button', /, \d+ \w+ \d{4}$/);
  await pick('Start Time', 'option', '08');
}

// The other assignment is stored after the form has read the order, so the form learns of it only
// from the refused write. In the result, the empty object stands for that other assignment, and
// the new one must hold TASK-7003-1 alone.
test('a task that somebody else has taken meanwhile is given up, and another one can be chosen', async () => {
  await fill();
  const theirs = { WorkOrderSchedulingAssignmentId: 'theirs', OrderId: ORDER, TaskIds: ['TASK-7003-2'] };
  app.device.cloud.records.put('WorkOrderSchedulingAssignment', theirs);
  await assign('Somebody else has this task already.');
  await expect.element(task('Replace the seals')).toBeDisabled();
  await task('Flush the module').click();
  await assign();
  await expect.poll(assignments).toMatchObject([{}, { TaskIds: ['TASK-7003-1'] }]);
});

// "Assign" is pressed four times: twice with a lost answer, once with an odd one and once with
// success. `toMatchObject` also compares the length of arrays, so a single record at the end
// proves that the repeated writes created no second assignment.
test('the tasks stay chosen while only the answers of the cloud get lost', async () => {
  await fill();
  const { cloud } = app.device;
  for (const _ of [1, 2]) {
    // Takes the connection away once the write has been requested, and then removes itself, so
    // that it acts once per round. Other requests pass unchanged.
    cloud.delay = () => {
      if (cloud.requests.at(-1)?.name !== 'write-team-backlog-assignment') return;
      cloud.offline = true;
      cloud.delay = undefined;
    };
    await assign('Could not communicate with the cloud.');
    cloud.offline = false;
  }
  const end = answerOddly(cloud, 'write-team-backlog-assignment', false);
  await assign('Something is wrong, try again later');
  end();
  await task('Flush the module').click();
  await assign();
  await expect.poll(assignments).toMatchObject([{ TaskIds: ['TASK-7003-2', 'TASK-7003-1'] }]);
});

describe('a form is left without a question', () => {
  const cancel = () => page.getByRole('button', { name: 'Cancel', exact: true }).click();
  const isLeft = () => expect.element(page.getByText('The list')).toBeVisible();
  const give = (more: object) =>
    app.device.cloud.records.put('WorkOrderSchedulingAssignment', { OrderId: ORDER, ...more });

  // At this level the user can't change the choice, but the selector drops taken tasks from its
  // value by itself. That must not count as an unsaved change.
  test('while whole orders are assigned and a task of this one is taken', async () => {
    app.store.dispatch.globalSettings.setGlobalSettings({
      all: { AssessmentType: AssessmentType.ORDER_LEVEL },
    });
    give({ WorkOrderSchedulingAssignmentId: 'theirs', TaskIds: ['TASK-7003-2'] });
    open();
    // Cancelling before the form is there would prove nothing about its question.
    await expect.element(task('Flush the module')).toBeVisible();
    await cancel();
    await isLeft();
  });

  // The form has to compare values and not just note that a field was touched: the 14th raises the
  // question, and going back to the 13th makes it unnecessary.
  test('after the first start day is chosen again, but not after another one', async () => {
    // Months count from 0, so 4 is May. The end has 30 seconds, so an end put back as 09:00:00
    // would differ from the stored one.
    const StartDate = new Date(2026, 4, 13, 8).getTime();
    const EndDate = new Date(2026, 4, 13, 9, 0, 30).getTime();
    give({
      WorkOrderSchedulingAssignmentId: 'own',
      UserId: MARTA,
      TaskIds: ['TASK-7003-2'],
      StartDate,
      EndDate,
    });
    open({ wosaId: 'own' });
    await pick('Start Date', 'button', /14 May 2026$/);
    await cancel();
    await expect.element(page.getByText('You have unsaved changes')).toBeVisible();
    // The form has a Cancel button as well, so the search is limited to the dialog. This press
    // keeps the form open for the next step.
    await page.getByRole('dialog').getByText('Cancel').click();
    await pick('Start Date', 'button', /13 May 2026$/);
    await cancel();
    await isLeft();
  });
});
