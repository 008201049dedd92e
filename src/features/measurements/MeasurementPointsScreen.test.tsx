/*
 * These browser tests drive the form for measuring points inside a started app and check its
 * fields, staged requests, stored documents and drafts. `open` seeds four points of the asset
 * MOTOR and navigates to the form, and `save` or `end` leave it again. The end of the app is
 * mostly imitated by `storeDrafts` followed by `startSession`, in that order, so that the draft is
 * on the device before the next session looks for it. Readings of other people come in through the
 * device's cloud records and a sync.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { Api } from '~/core/api';
import { storeDrafts } from '~/core/drafts';
import { GlobalContext } from '~/core/globalContext';
import { persistor } from '~/core/store';
import { dropStaged, getStagedOf, toStagingKey } from '~/models/tickets/staging';
import type { TicketPayload } from '~/models/tickets/ticket';
import { startSession } from '~/platform';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute, type RecordOf } from '~/schema';
import { holdDrafts } from '~tests/holdDrafts';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { MeasurementPointsScreen } from './MeasurementPointsScreen';

const { ASSETS, MEASUREMENT_POINTS } = ERoute;
/**
 * Each name serves as the id and as the description of its point, so a field's label equals the id
 * in the expected pairs. The alphabetical order matches the sorted result of `save`.
 */
const names = ['Flow', 'Heat', 'Level', 'Pressure'];
const field = (name: string) => page.getByRole('textbox', { name });

/** Tells which fields are drawn again while `act` runs: React then gives their elements new properties. */
async function findDrawn(act: () => Promise<void>) {
  const read = () =>
    names.map(name => {
      const element = field(name).element();
      // React DOM ends this key with a random suffix, so only its beginning can be matched.
      const key = Object.keys(element).find(key => key.startsWith('__reactProps$'));
      return Reflect.get(element, key ?? 'missing');
    });
  const before = read();
  await act();
  const after = read();
  // The property objects are compared by identity: a row that is drawn again with equal values
  // counts as well.
  return names.filter((_, place) => before[place] !== after[place]);
}

const load = (app: Awaited<ReturnType<typeof startWithOrder>>) =>
  app.store.dispatch.measuringDefinitions.getMeasuringDefinitions(['MOTOR']);

/**
 * `more` is spread last and so overrides or extends all four points alike. With the upper limit of
 * 10, a '12' calls for a request and a '2' doesn't.
 */
async function open(more: RecordOf<'MeasuringDefinition'> = {}) {
  const app = await startWithOrder({
    MeasuringDefinition: names.map(name => ({
      MeasuringDefinitionId: name,
      ObjectId: 'MOTOR',
      Description: name,
      HasUpperLimit: true,
      UpperLimit: 10,
      PriorMeasurements: [{ CapturedValue: '7', Unit: 'bar', Date: 0 }],
      ...more,
    })),
  });
  onTestFinished(() => app.stop());
  // Otherwise the screen's own load could draw its rows again at any time.
  await load(app);
  await showScreens(app.store, ASSETS, { [MEASUREMENT_POINTS]: MeasurementPointsScreen });
  navigationRef.navigate(MEASUREMENT_POINTS, { assetId: 'MOTOR' });
  return app;
}

/** Saves, and answers which values are stored at which points. */
async function save() {
  await page.getByRole('button', { name: 'Save' }).click();
  // The form returns to the asset only when the save is through, so the store must not be read
  // before.
  await expect.poll(getRoute).toBe(ASSETS);
  // No stored documents at all give an empty list. The final sort compares the pairs as joined
  // text, in effect by point id.
  const stored = [...((await Api.get('MeasuringDocument'))?.values() ?? [])];
  return stored
    .map(({ MeasuringDefinitionId, CapturedValue }) => [MeasuringDefinitionId, CapturedValue])
    .sort();
}

test('a key draws only its own row again, and each row knows what the others and a sync have changed', async () => {
  const app = await open();
  // Both fields hold a typed value before the measured step, which then only turns Flow's '1' into
  // '12'.
  await field('Heat').fill('2');
  await field('Flow').fill('1');
  expect(await findDrawn(() => field('Flow').fill('12'))).toEqual(['Flow']);
  await expect.element(page.getByText('Flow must be less than 10')).toBeVisible();

  // A colleague reads the level meanwhile.
  app.device.cloud.records.put('MeasuringDocument', {
    MeasuringDocumentId: 'read',
    MeasuringDefinitionId: 'Level',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    CapturedValue: '5',
  });
  await app.sync();
  await expect.element(field('Level')).toHaveValue('5');
  // Emptying a field whose stored reading is '5' is a change too. It is saved as such, and no pair
  // for Level is left in the expected list.
  await field('Level').fill('');
  await field('Pressure').fill('4');
  expect(await save()).toEqual([
    ['Flow', '12'],
    ['Heat', '2'],
    ['Pressure', '4'],
  ]);
});

/**
 * Answers undefined once no draft is left.
 */
const readDrafts = () => GlobalContext.read('drafts~ada@example.com');

/** Ends the session as the end of the app would, and leaves the form. */
async function end() {
  // The form is left last, when its draft is already stored and the new session has begun. Leaving
  // with unsaved changes asks first, hence the press on Continue.
  await storeDrafts();
  startSession();
  navigationRef.goBack();
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect.poll(getRoute).toBe(ASSETS);
}

test('readings and their requests outlive the end of the app, beside what is newer', async () => {
  const app = await open();
  const { dispatch, getState } = app.store;
  for (const name of names) await field(name).fill('12');
  // This must equal the owner that `useReadings` builds from the selected order and the asset, or
  // the staged requests would belong to no form.
  const owner = 'readings~pump-ada~MOTOR';
  const request = (ticketId: string) => ({ ticketId }) as TicketPayload;
  dispatch.ticket.addStaged(
    Object.fromEntries(names.map(name => [toStagingKey(owner, name), request(name)])),
  );
  await end();
  // The form drops its staged requests when it unmounts, so from here on they exist only in the
  // draft.
  expect(getStagedOf(getState(), owner)).toEqual([]);

  // The back end has processed another reading meanwhile.
  app.device.cloud.records.put('MeasuringDocument', {
    MeasuringDocumentId: 'read',
    MeasuringDefinitionId: 'Level',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    CapturedValue: '5',
    CloudStatusControl: { SentToBackend: 'X' },
  });
  await app.sync();
  const { setSelectedId } = dispatch.workOrderSchedulingAssignment;
  // The last one is the open order, in its locked preview.
  for (const assignmentId of ['another', 'pump-ada']) {
    // The order is selected before the form opens because the owner of the draft is made from it.
    // The first round has an owner without a draft, and the second is locked and therefore takes
    // none.
    setSelectedId(assignmentId);
    navigationRef.navigate(MEASUREMENT_POINTS, { assetId: 'MOTOR', isLocked: assignmentId === 'pump-ada' });
    await expect.element(field('Flow')).toBeVisible();
    // The draft still waits on the device for its own form.
    await storeDrafts();
    expect(await readDrafts()).toHaveLength(1);
    navigationRef.goBack();
    await expect.poll(getRoute).toBe(ASSETS);
  }
  // The draft is held back until Heat has been typed, so its '12' for Heat arrives after the '2'
  // and has to give way.
  const release = holdDrafts();
  navigationRef.navigate(MEASUREMENT_POINTS, { assetId: 'MOTOR' });
  await field('Heat').fill('2');
  release();
  await expect.element(field('Flow')).toHaveValue('12');
  // This reading is marked as sent, so the drafted '12' no longer counts as a change and the
  // stored '5' is shown. Its request still comes back, as nobody has typed a new value for Level.
  await expect.element(field('Level')).toHaveValue('5');
  await expect.element(field('Heat')).toHaveValue('2');
  // A value within its limits needs no request.
  expect(getStagedOf(getState(), owner).map(([name]) => name)).toEqual(['Flow', 'Level', 'Pressure']);
  // These requests consist of nothing but an id, so they are dropped before the save could store
  // them with the readings.
  dropStaged(owner);
  expect(await save()).toEqual([
    ['Flow', '12'],
    ['Heat', '2'],
    ['Level', '5'],
    ['Pressure', '12'],
  ]);
});

// With an order, the stored reading fills the field again. The asset browser shows no stored
// readings, so there the field must start empty after a save.
test.for([
  { isAssetBrowser: false, shown: '2' },
  { isAssetBrowser: true, shown: '' },
])(
  'a reading comes back as saved if the app ends right after that: %o',
  async ({ isAssetBrowser, shown }) => {
    await open();
    // `open` has shown the form without the flag of this case, so it is left and shown anew.
    navigationRef.goBack();
    const show = () => navigationRef.navigate(MEASUREMENT_POINTS, { assetId: 'MOTOR', isAssetBrowser });
    show();
    await field('Heat').fill('2');
    // The draft is stored before the save and a new session begins in between, so the form later
    // meets the saved reading and its draft together.
    await storeDrafts();
    startSession();
    await save();

    show();
    await expect.element(field('Heat')).toHaveValue(shown);
    await expect.poll(readDrafts).toBeUndefined();
    // Checked once more after the draft has been used up: the first check can pass before the
    // draft arrives, and a draft brought back by mistake would show only now.
    await expect.element(field('Heat')).toHaveValue(shown);
    navigationRef.goBack();
    await expect.poll(getRoute).toBe(ASSETS);
  },
);

// The hours lie on both sides of the limit of 24: 23 hours are 82,800,000 ms and 25 hours are
// 90,000,000 ms, against 86,400,000 ms for a day.
test.for([
  { isAssetBrowser: true, hours: 23, shown: '2' },
  { isAssetBrowser: true, hours: 25, shown: '' },
  { isAssetBrowser: false, hours: 25, shown: '2' },
])(
  'a reading comes back for a day, and later only if it belongs to an order: %o',
  async ({ isAssetBrowser, hours, shown }) => {
    const app = await open();
    navigationRef.goBack();
    await expect.poll(getRoute).toBe(ASSETS);
    const owner = `readings~${isAssetBrowser ? 'browser' : 'pump-ada'}~MOTOR`;
    const requests = [['Heat', { ticketId: 'hot' }]];
    const changedAt = Date.now() - hours * 60 * 60_000;
    const draft = { name: owner, input: { changes: { Heat: '2' }, requests, changedAt } };
    // Written only after the first form has been left, so that the next form is the one to find
    // it.
    await GlobalContext.write('drafts~ada@example.com', [draft]);
    startSession();
    navigationRef.navigate(MEASUREMENT_POINTS, { assetId: 'MOTOR', isAssetBrowser });
    // The request returns in all three cases, even where the reading is too old. Waiting for it
    // also proves that the draft has arrived, which an empty field alone couldn't tell.
    await expect.poll(() => getStagedOf(app.store.getState(), owner)).toHaveLength(1);
    await expect.element(field('Heat')).toHaveValue(shown);
    // The day doesn't begin anew if the app ends once more.
    await storeDrafts();
    expect(await readDrafts()).toMatchObject([{ input: { changedAt } }]);
  },
);

test('the newest value is kept if the app ends during its save', async () => {
  const app = await open();
  await field('Heat').fill('1');
  await storeDrafts();
  // The stored draft still says '1', so the '2' can only survive if the save itself stores the
  // draft first.
  await field('Heat').fill('2');
  // The store would otherwise write its settings at some moment, and take the only write that is left.
  await persistor.flush();
  // One more write succeeds before the device dies, and the expected draft shows that it has to be
  // the draft's.
  app.device.killAfter(1);
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(app.device.isAlive).toBe(false);
  await app.restart();
  expect(await readDrafts()).toMatchObject([{ input: { changes: { Heat: '2' } } }]);
});

test('a press on the lowest edge of a field is for the field, and not for the buttons below it', async () => {
  await open();
  const box = field('Flow').element().closest<HTMLElement>('[data-field]') as HTMLElement;
  // One pixel above the bottom edge and 40 pixels from the right one.
  const position = { x: box.clientWidth - 40, y: box.clientHeight - 1 };
  // `force` sends the click to that point without first checking that the box would receive it.
  await page.elementLocator(box).click({ position, force: true });
  await expect.element(field('Flow')).toHaveFocus();
});

test('an earlier reading from an unknown day names none', async () => {
  await open();
  await page.getByRole('button', { name: 'Show last values' }).first().click();
  await expect.element(page.getByRole('dialog').getByText('bar')).toBeVisible();
  // The readings carry the date 0. Formatted as a day it would show a year such as 1970, so no
  // four digits may follow each other.
  expect(page.getByRole('dialog').element().textContent).not.toMatch(/\d{4}/);
});

test('a number is read where the office has sent no codes, and a code as soon as they arrive', async () => {
  // The points name a code group that isn't stored yet. Without codes they count as numeric and
  // get text fields.
  const app = await open({ CatalogId: 'CONDITION', CodeGroupId: 'NOISE' });
  await expect.element(page.getByRole('button', { name: 'Show last values' }).first()).toBeVisible();
  await field('Flow').fill('12');
  await field('Heat').fill('3');

  const Codes = [{ CodeId: 'LOUD', Descriptions: [{ Language: 'EN', Text: 'Loud' }] }];
  app.device.cloud.records.put('Catalog', {
    CatalogId: 'CONDITION',
    CodeGroups: [{ CodeGroupId: 'NOISE', Codes }],
  });
  await app.sync();
  await load(app);
  // The number typed earlier stays the value of the field after it has turned into a choice of
  // codes.
  await expect.element(page.getByRole('combobox', { name: 'Flow 12' })).toBeVisible();
  await page.getByRole('combobox', { name: 'Heat 3' }).click();
  await page.getByRole('option', { name: 'Loud' }).click();
  // A chosen code is stored by its id, not by the text 'Loud', and the number in the other field
  // is saved unchanged.
  expect(await save()).toEqual([
    ['Flow', '12'],
    ['Heat', 'LOUD'],
  ]);
});
