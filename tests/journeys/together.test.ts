/*
 * Plays two journeys in which a phone and a tablet work on the same order while one or the other
 * is offline, and checks that the entries of both come together. `technician` turns a page into
 * the actions of a person, and `recordFirst`, `recordSecond` and `recordMore` use them to enter
 * what `input` lists. At the end `findInput` sums up what the cloud holds, and `readDevice` must
 * agree with `readCloud` for both devices. The order of going offline, syncing and pausing decides
 * which device can know what, so moving such a step changes what is tested.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { BOQueryBuilder, ClientBridge } from '~/platform';
import { joinRecords, type PoolName } from '~/schema';
import type { Cloud } from '~host/cloud';
import { editableOrder, orderId, ordersOf, partId, planned } from '~host/demo/jobs';
import { LENA, MARTA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, prepareJourneys, restart, sendReport, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

const NUMBER = 6900;
const ORDER = orderId(NUMBER);
const TITLE = 'Two pumps in one cellar';
/** Marta helps Lena. The pump has a checklist, and both units of the list have to be confirmed. */
const records = ordersOf([
  {
    number: NUMBER,
    title: TITLE,
    description: 'Both drip.',
    asset: 'TH-PUMP-3',
    tasks: [{ Title: 'Look at both', SmartFormIds: ['FILTER-FORM'] }],
    parts: [{ user: LENA, helpers: [MARTA], ...planned(0, '08:00', '10:30') }],
    more: { AssetList: ['TH-BOILER', 'TH-MOTOR-3'].map(id => ({ AssetListId: id, AssetId: id })) },
  },
]);

/** Adds the order to the cloud, and lets it be edited. */
function addOrder(cloud: Cloud) {
  // `Object.entries` widens the keys to plain strings, so the cast brings the pool names back for
  // `put`.
  for (const [pool, added] of Object.entries(records) as [PoolName, object[]][])
    for (const record of added) cloud.records.put(pool, record);
  cloud.records.put('Status', editableOrder(NUMBER));
}

/** What a technician does with the order on one device. */
function technician(page: Page, size: 'phone' | 'tablet') {
  // Presses one after the other, since a name may only appear on the screen that the press before
  // it has opened.
  const pressAll = async (...names: string[]) => {
    for (const name of names) await press(page, name);
  };
  /** On a phone, lists and forms lie above the order. */
  const leave = () => (size === 'phone' ? press(page, 'back') : undefined);
  // Screens can lie above one another, so the last visible match is taken. The locator is looked
  // up anew at each use, and a name also matches as part of a longer label.
  const field = (name: string) => page.getByRole('textbox', { name }).filter({ visible: true }).last();
  const device = {
    page,
    pressAll,
    field,
    async logIn(email: string) {
      await logIn(page, email);
      await untilReady(page);
      await untilFetched(page);
    },
    // Finds the order by its number. The presses have to lead to running work, such as 'start
    // work' or 'Continue', because the method returns only once there is a pause button.
    async open(...presses: string[]) {
      await page.getByPlaceholder('Search...').first().fill(String(NUMBER));
      await pressAll(TITLE, ...presses);
      await page.getByRole('button', { name: 'pause' }).waitFor();
    },
    async edit(name: string, text: string, ...presses: string[]) {
      await pressAll(...presses);
      await field(name).fill(text);
      await press(page, 'Save');
      // Once the field is gone the form has closed, so the next press can't land in it.
      await field(name).waitFor({ state: 'detached' });
    },
    // The answers come as a callback, so the same way in and out serves different entries. Unlike
    // `fillForm`, this one has to press 'Save' before it leaves.
    async fillChecklist(fill: () => Promise<unknown>) {
      await press(page, 'Smart Form');
      await page.getByRole('link', { name: 'Pump check' }).filter({ visible: true }).last().click();
      await press(page, 'Questions');
      await fill();
      await press(page, 'Save');
      await leave();
    },
    /** The order has only one smart form, which is stored while it is filled in. */
    async fillForm(fill: () => Promise<unknown>) {
      await press(page, 'Smart Forms');
      await page.getByText('Change of a filter').last().waitFor();
      await fill();
      await leave();
    },
    async comment(text: string) {
      await pressAll('Comments', 'Add');
      await field('Comment').fill(text);
      await press(page, 'Save');
      await page.getByRole('link', { name: text }).waitFor();
      await leave();
    },
    // Goes back twice on either device, so it does without `leave`, which does nothing on a
    // tablet.
    async confirm(unit: string) {
      await pressAll('Asset List', unit, 'Confirm Object', 'back', 'back');
    },
    async editPump(fill: () => Promise<unknown>) {
      await pressAll('Circulation pump 3', 'Edit Details');
      await fill();
      await press(page, 'Save');
      // The status field stands for the whole form here: its disappearance shows that the form has
      // closed, even if `fill` has changed another field.
      await page.getByRole('combobox', { name: 'Status' }).waitFor({ state: 'detached' });
      await press(page, 'back');
    },
    async finish() {
      await pressAll('finish', 'Finished', 'Save', 'Continue');
      await sendReport(page);
    },
    async pause() {
      await pressAll('pause', 'Save');
      await untilReady(page);
    },
    async sync() {
      await page.getByTestId(testIds.header.syncButton).first().click();
      await untilReady(page);
    },
    // Needs the order to be open, and adds to a checklist and a form that may already have answers
    // from `recordFirst` and `recordSecond`.
    async recordMore() {
      await device.fillChecklist(() => press(page, 'Housing'));
      await device.fillForm(async () => {
        await press(page, 'Next');
        await field('Answer').fill('Dusty');
      });
    },
  };
  return device;
}
type Technician = ReturnType<typeof technician>;

/** Each confirms a unit before hearing of the other one. The second will correct what the first has measured. */
async function confirmUnits(first: Technician, second: Technician) {
  await Promise.all([first.confirm('Gas boiler'), second.confirm('Motor of pump 3')]);
  // This 3.9 is there to be replaced: `recordSecond` later enters 3.2 for the same question, and
  // `input` expects only the 3.2.
  await first.fillChecklist(() => first.field('Current of the motor').fill('3.9'));
}

/** What each of the two records while the other one can't see it. */
async function recordFirst({ page, field, edit, editPump, fillChecklist, fillForm, comment }: Technician) {
  // Both people change the same order, pump, checklist and form, but different fields of them.
  // Keeping just the last writer's whole record would lose this description or the other's 'Ring
  // twice'. The presses that lead to the form differ too, as this part is played on the phone and
  // the other on the tablet.
  await edit('Description', 'Both drip a lot.', 'Add', 'Edit Work Order');
  await editPump(() => field('Key').fill('Under the mat'));
  await fillChecklist(() => press(page, 'Yes'));
  await fillForm(() => press(page, 'Good'));
  await comment('The seal is worn.');
}
async function recordSecond({ page, edit, editPump, field, fillChecklist, fillForm, comment }: Technician) {
  await edit('Access', 'Ring twice', 'Edit');
  await editPump(async () => {
    await page.getByRole('combobox', { name: 'Status' }).filter({ visible: true }).click();
    await page.getByRole('option', { name: 'Switched off' }).click();
  });
  await fillChecklist(() => field('Current of the motor').fill('3.2'));
  await fillForm(() => field('Answer').fill('80'));
  await comment('The porter has a key.');
}

/**
 * `readDevice` and `readCloud` both go through this list, so their results line up by position.
 * Assets aren't in it: the pump is checked through `findInput` alone.
 */
const pools = [
  'WorkOrder',
  'WorkOrderUpdate',
  'Status',
  'CheckListData',
  'SmartFormData',
  'Comment',
  'TimeConfirmation',
] as const;

/**
 * A record counts if either of its two ids is the order's. Making an object of the entries leaves
 * their sequence out of the comparison.
 */
const ofOrder = (found: Iterable<[string, { OrderId?: unknown; ObjectId?: unknown }]>) =>
  Object.fromEntries([...found].filter(([, { OrderId, ObjectId }]) => [OrderId, ObjectId].includes(ORDER)));

/** The order's records on a device, by pool and id. */
const readDevice = (page: Page) =>
  Promise.all(
    pools.map(async pool => {
      const query = { ...new BOQueryBuilder(pool).build() };
      const call = ClientBridge.generateCallParams(2, 'DataManager', 'queryBusinessObjects', query);
      // The function runs inside the page and can't see variables of the test, so `call` is handed
      // over as an argument. The map goes back as a list of entries, because a `Map` wouldn't
      // survive the way out of the page.
      const found = page.evaluate(
        call =>
          new Promise<[string, object][]>((resolve, reject) =>
            globalThis.hostBridge?.call(call, found => resolve([...(found as Map<string, object>)]), reject),
          ),
        call,
      );
      return ofOrder(await found);
    }),
  );
const readCloud = ({ records }: Cloud) => pools.map(pool => ofOrder(records.byKey(pool)));

/** What people have entered, as the cloud has it. */
function findInput({ records }: Cloud) {
  const isOfOrder = ({ ObjectId }: { ObjectId?: string }) => ObjectId === ORDER;
  // The order's checklist records are joined into one before the answers are read. The fallbacks
  // matter because the second test polls this function before anybody has filled in a checklist.
  const { Answers = {} } =
    joinRecords('CheckListData', records.list('CheckListData').filter(isOfOrder)) ?? {};
  const comments = records.list('Comment').filter(isOfOrder);
  const times = records.list('TimeConfirmation').filter(isOfOrder);
  const { Description, ExtensionFieldOne } = records.get('WorkOrder', ORDER) ?? {};
  const pump = records.get('Asset', 'TH-PUMP-3');
  // Checklist, comments and times are sorted, as their sequence depends on which device was
  // faster. The form's answers are not, so their sequence is part of the check.
  return {
    order: [Description, ExtensionFieldOne],
    pump: [pump?.AssetStatusId, pump?.ExtensionFieldOne],
    status: records.get('Status', partId(NUMBER))?.MobileStatus,
    checklist: Object.entries(Answers)
      .map(([id, { Values }]) => `${id} ${Values}`)
      .sort(),
    form: records
      .list('SmartFormData')
      .filter(isOfOrder)
      .flatMap(({ Answers = [] }) => Answers.map(({ Values }) => String(Values))),
    comments: comments.map(({ Text }) => Text).sort(),
    times: times.map(({ UserId }) => UserId).sort(),
  };
}
/**
 * What both tests must end with. In the form, 'GOOD' comes from `recordFirst`, '80' from
 * `recordSecond` and 'Dusty' from `recordMore`. The times are added by each test, since they
 * depend on who paused how often.
 */
const input = {
  order: ['Both drip a lot.', ['Ring twice']],
  pump: ['OFF', ['Under the mat']],
  status: 'FINISHED',
  checklist: ['all-1 0-0', 'all-2 3.2', 'all-3 0-0'],
  form: ['GOOD', '80', '', 'Dusty'],
  comments: ['The porter has a key.', 'The seal is worn.'],
};

test.concurrent('a leader and a co-worker go through an order, each offline for a while', async ({
  expect,
}) => {
  const { page, cloud, join } = await start('phone');
  addOrder(cloud);
  const { page: other } = await join('tablet');
  const [lena, marta] = [technician(page, 'phone'), technician(other, 'tablet')];
  await Promise.all([lena.logIn(LENA), marta.logIn(MARTA)]);
  await Promise.all([lena.open('start work', 'In work'), marta.open('start work')]);

  await confirmUnits(lena, marta);
  await marta.pause();
  await marta.open('Continue');
  await restart(page);
  await untilReady(page);
  await lena.sync();
  await lena.open('Continue');

  await other.context().setOffline(true);
  await Promise.all([recordFirst(lena), recordSecond(marta)]);
  await marta.pause();
  // The phone goes offline before the tablet comes back, so from here until the phone reconnects
  // Lena can't hear of Marta's entries.
  await page.context().setOffline(true);
  await other.context().setOffline(false);
  // Not awaited yet: Lena finishes on the offline phone while Marta syncs and goes on working. It
  // has to be done before the phone goes online again.
  const finished = lena.finish();
  await marta.sync();
  await marta.open('Continue');
  await marta.recordMore();
  await marta.pause();
  await finished;

  await page.context().setOffline(false);
  // Lena's first sync sends what the phone has kept, Marta's fetches it, and Lena's second one
  // picks up whatever has changed since. Without these rounds the devices could differ from the
  // cloud below.
  await lena.sync();
  await marta.sync();
  await lena.sync();
  // Marta has paused three times and Lena has only finished, which makes three times and one.
  expect(findInput(cloud)).toEqual({ ...input, times: [LENA, MARTA, MARTA, MARTA] });
  for (const device of [page, other]) expect(await readDevice(device)).toEqual(readCloud(cloud));
  // Marta's tablet counts Lena's answers, too.
  await press(other, TITLE);
  await other.getByText('1 of 1 finished').last().waitFor();
});

test.concurrent('one person goes through an order with a phone and a tablet', async ({ expect }) => {
  const { page, cloud, join } = await start('phone');
  addOrder(cloud);
  const { page: other } = await join('tablet');
  const [phone, tablet] = [technician(page, 'phone'), technician(other, 'tablet')];
  await Promise.all([phone.logIn(LENA), tablet.logIn(LENA)]);
  // The phone starts the work with a clock five minutes behind (5 * 60,000 ms) and is then set
  // right, so its timer has already run for about five minutes.
  await page.clock.setSystemTime(Date.now() - 5 * 60_000);
  await phone.open('start work', 'In work');
  await page.clock.setSystemTime(Date.now());
  // The start has to be in the cloud before the tablet syncs, or the tablet might find no work to
  // continue.
  await expect.poll(() => findInput(cloud).status).toBe('IN_PROGRESS');
  await tablet.sync();
  await tablet.open('Continue');

  await page.context().setOffline(true);
  // The phone is offline, so its 3.9 can't reach the cloud until later, while the tablet is online
  // with its 3.2. The value that was typed later has to win, not the one that arrives later.
  await confirmUnits(phone, tablet);
  await Promise.all([recordFirst(phone), recordSecond(tablet)]);
  await tablet.pause();
  // The phone may only reconnect when the cloud knows of the pause, because the next steps depend
  // on it.
  await expect.poll(() => findInput(cloud).status).toBe('PAUSED');

  // The pause has ended the phone's timer, too.
  await page.context().setOffline(false);
  await restart(page);
  await phone.pressAll('Book time', 'Save', 'Continue');

  await other.context().setOffline(true);
  await tablet.open('Continue', 'In work');
  await Promise.all([phone.finish(), tablet.recordMore()]);
  await phone.sync();
  // This pause is made after the phone has finished the order, and is sent even later. The status
  // is still expected to be 'FINISHED'.
  await tablet.pause();
  await other.context().setOffline(false);
  await tablet.sync();
  await phone.sync();
  // Four times for one person: two pauses on the tablet, the time booked on the phone, and the
  // finish.
  expect(findInput(cloud)).toEqual({ ...input, times: [LENA, LENA, LENA, LENA] });
  for (const device of [page, other]) expect(await readDevice(device)).toEqual(readCloud(cloud));
});
