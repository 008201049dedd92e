/*
 * Runs the ticket screen in a browser, on top of an order and with a seeded store. `start` sets up
 * the app and its settings, then a test opens the ticket by route and works it through roles and
 * labels as a user would. Results appear some time after a click, so they are polled from the
 * route, the reports or the page. Cleanup is registered with the running test, so a failed one
 * leaves neither an app nor a fake clock behind.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Api } from '~/core/api';
import { dateTime } from '~/core/dateTime';
import { storeDrafts } from '~/core/drafts';
import { GlobalContext } from '~/core/globalContext';
import { startSession } from '~/platform';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { holdDrafts } from '~tests/holdDrafts';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { TicketFormScreen } from './TicketFormScreen';

const { ORDER_DETAILS, TICKET } = ERoute;
const save = () => page.getByRole('button', { name: 'Save' }).click();

/** Shows an order from which requests with these fields can be raised. */
async function start(fields: string[], IsMandatory = false, types = ['T1']) {
  // With a single type the form opens with it chosen; with two, the test has to choose. The pump
  // group has no codes, so the damage location offers nothing. Creating and editing share the same
  // fields, so a saved ticket can be reopened with them.
  const app = await startWithOrder({
    TicketType: types.map(TicketTypeId => ({
      TicketTypeId,
      CatalogProfileId: 'damages',
      Descriptions: [{ Language: 'EN', Text: 'Malfunction' }],
    })),
    CatalogProfile: [
      { CatalogProfileId: 'damages', DamageLocation: { CatalogId: 'places', CodeGroups: ['pump'] } },
    ],
    Catalog: [{ CatalogId: 'places', CodeGroups: [{ CodeGroupId: 'pump', Codes: [] }] }],
    TicketSettings: ['CREATE', 'EDIT'].map(Type => ({
      TicketSettingsId: Type,
      Type,
      IsFollowOn: true,
      Organizations: ['north'],
      TicketTypes: types,
      Fields: fields.map(Key => ({ Key, IsVisible: true, IsEditable: true, IsMandatory })),
    })),
  });
  // Registered before the screens are shown, so the app also stops if showing them fails.
  onTestFinished(() => app.stop());
  await showScreens(app.store, ORDER_DETAILS, { [TICKET]: TicketFormScreen });
  return app;
}

test('a request is saved, and later changed, if there is nothing to choose from for its mandatory fields', async () => {
  const app = await start(['Details.Title', 'Details.Status', 'Details.Priority', 'Damage.Location'], true);
  navigationRef.navigate(TICKET, { creationType: 'IsFollowOn' });
  // The catalog must be loaded first. Then the list of locations is empty because the group has no
  // codes, not because they are still to come.
  await expect.poll(() => Object.keys(app.store.getState().catalog)).toEqual(['places']);
  await userEvent.fill(page.getByRole('textbox', { name: 'Title' }), 'Pump leaks');
  await save();
  const told = () => app.reports.map(({ text }) => text);
  // The whole list is compared, so an additional report, such as an error, fails the test too.
  await expect.poll(told).toEqual(['notifications:ticket.created']);
  await expect.poll(getRoute).toBe(ORDER_DETAILS);

  // The id was generated by the app, so it is read back from the stored tickets, of which the
  // first is taken.
  const [id] = (await Api.get('Ticket'))?.keys() ?? [];
  navigationRef.navigate(TICKET, { id, creationType: 'IsFollowOn' });
  await userEvent.fill(page.getByRole('textbox', { name: 'Title' }), 'Pump drips');
  await save();
  await expect.poll(told).toEqual(['notifications:ticket.created', 'notifications:ticket.saved']);
});

test('a request in which all was undone closes without a question', async () => {
  // The damage dates are shown on purpose: with one type they are proposed on opening, as now and
  // an hour later, and must not count as an edit.
  await start(['Details.Title', 'Damage.StartDate', 'Damage.EndDate']);
  navigationRef.navigate(TICKET, { creationType: 'IsFollowOn' });
  const title = page.getByRole('textbox', { name: 'Title' });
  await userEvent.fill(title, 'Pump leaks');
  await userEvent.clear(title);
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Nobody answers a question here, so if one appeared the route would stay on the ticket and the
  // poll would time out.
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
});

test.each([
  ['From', 'Till'],
  ['Damage Start Date', 'Damage End Date'],
])(
  '%s and %s both show that they are in the wrong order, and another day for one clears both',
  async (from, till) => {
    await start(['Details.StartDate', 'Details.EndDate', 'Damage.StartDate', 'Damage.EndDate']);
    // In the last hour of a month the proposed ends are in the next one.
    vi.useFakeTimers({ now: new Date(2026, 4, 6, 12), toFake: ['Date'] });
    // Just `Date` is faked, so the timers that polling and the page rely on keep running.
    onTestFinished(() => void vi.useRealTimers());
    navigationRef.navigate(TICKET, { creationType: 'IsFollowOn' });
    // Must follow the fake clock: from 6 May 2026 it gives April 2026.
    const lastMonth = dateTime().subtract(1, 'month').format('MMMM YYYY');
    const choose = async (name: string, day: number) => {
      await page.getByRole('combobox', { name }).click();
      await page.getByRole('button', { name: lastMonth, exact: true }).click();
      await page.getByRole('button', { name: `${day} ${lastMonth}` }).click();
      await userEvent.keyboard('{Escape}');
    };
    const problems = page.getByText(/date must be (before|after)/);
    // The start is still 6 May, so an end on 15 April is wrong, and both fields say so.
    await choose(till, 15);
    await expect.poll(() => problems.elements()).toHaveLength(2);
    // 14 April is before 15 April. Both messages must go, although just the start was touched.
    await choose(from, 14);
    await expect.poll(() => problems.elements()).toHaveLength(0);
  },
);

test('a request that is raised from an answer keeps its hidden start when it is opened again', async () => {
  // The start isn't among the fields, so what is stored of it comes from the opening values.
  const app = await start(['Details.Title', 'Details.EndDate']);
  const now = new Date(2026, 4, 6, 12).getTime();
  vi.useFakeTimers({ now, toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  // The first round raises the request at 12:00 with an end at 13:00. The second opens it at
  // 15:00: if a new start were proposed then, it would be after the end that is kept, and saving
  // would be refused.
  for (const title of ['Pump leaks', 'Pump drips']) {
    navigationRef.navigate(TICKET, { id: 'answer', isTicketStaged: true, creationType: 'IsFollowOn' });
    await userEvent.fill(page.getByRole('textbox', { name: 'Title' }), title);
    await save();
    await expect.poll(getRoute).toBe(ORDER_DETAILS);
    vi.setSystemTime(now + 3 * 60 * 60_000);
  }
  const { values } = app.store.getState().ticket.stagedTickets.answer ?? {};
  expect(values?.Details).toMatchObject({ Title: 'Pump drips', StartDate: now });
});

test('after the app has ended, a request gets back only what the user has typed, and keeps what is newer', async () => {
  // Two types, so T2 has to be chosen and is part of the input. The start of the damage is shown
  // but never typed.
  await start(['Details.Title', 'Details.Description', 'Damage.StartDate'], false, ['T1', 'T2']);
  const field = (name: string) => page.getByRole('textbox', { name });
  const open = async () => {
    navigationRef.navigate(TICKET, { creationType: 'IsFollowOn' });
    await page.getByRole('combobox', { name: 'Type' }).click();
    await page.getByRole('option', { name: 'T2' }).click();
  };
  await open();
  await userEvent.fill(field('Title'), 'Pump');
  await userEvent.clear(field('Title'));
  await userEvent.fill(field('Title'), 'Pump leaks');
  await userEvent.fill(field('Description'), 'Behind the door');
  await storeDrafts();
  const typed = { TicketType: 'T2', 'Details.Title': 'Pump leaks', 'Details.Description': 'Behind the door' };
  const [draft] = (await GlobalContext.read<{ input: object }[]>('drafts~ada@example.com')) ?? [];
  // The title appears once with its last text, and the proposed start of the damage is missing,
  // since the user didn't enter it.
  expect(draft?.input).toEqual({ changed: typed, pictures: [] });

  // The next session begins as after a restart, and the device is busy.
  startSession();
  navigationRef.goBack();
  await page.getByRole('button', { name: 'Leave', exact: true }).click();
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  // Held before the form opens, so the new title is typed while the draft is still on its way.
  const release = holdDrafts();
  await open();
  await userEvent.fill(field('Title'), 'Pump drips');
  release();
  // The description can only come from the draft, so its arrival proves that the draft was
  // applied. Checked earlier, the title would prove nothing.
  await expect.element(field('Description')).toHaveValue('Behind the door');
  await expect.element(field('Title')).toHaveValue('Pump drips');
});
