/*
 * Checks how tickets get from a form or from staging into the pools of the device, and back into
 * what the user sees. Tests that need stored data hand records to `startApp`, act through the
 * store's dispatch or the staging functions, and then compare the pools, the state or the reports.
 * A ticket that comes with `initial` values is an edit, one without them is new. `values` and
 * `payload` are shared and not modified: tests spread them and replace what matters to them.
 */
import { afterEach, expect, test } from 'vitest';
import { Api, save } from '~/core/api';
import { startApp } from '~tests/app';
import { selectAttachments } from '../attachments/attachments';
import { loadOpenTicket } from '../orders/openOrder';
import { bringBackStaged, dropStaged, getStagedOf, takeStaged, toStagingKey } from './staging';
import { readTicketStatusTypes } from './statusTypes';
import { selectTicketByOrderId, type TicketPayload } from './ticket';
import { getTicketChanges, type TicketFormValues, toSubItems } from './ticketFields';
import { selectTicketExtensions } from './ticketLabels';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const noCode = { code: '', group: '' };
const values: TicketFormValues = {
  TicketType: 'T1',
  Details: {
    Title: 'Leaks',
    Description: '',
    Reporter: '',
    Asset: { assetId: 'pump', locationId: '' },
    Priority: '',
    Organization: 'north',
    Status: '',
  },
  Damage: { Location: noCode, HasBreakDown: false, BreakdownDuration: '' },
  Items: [],
  Tasks: [],
  Actions: [],
  extensions: {},
};
const payload: TicketPayload = {
  ticketId: 'new',
  values,
  creationType: 'IsFollowOn',
  orderId: 'O',
  assignmentId: 'A',
  pictures: [],
  status: { StatusCategoryTypeId: 'Ticket~OPEN', StatusCategoryKey: 'OPEN' },
  isDamageEndShown: false,
};
const list = async (pool: 'Ticket' | 'Status' | 'ObjectRelation') => [
  ...(await Api.getOrThrow(pool, {})).values(),
];

test('a new ticket is stored with its status and relation, and only once if the first try breaks off', async () => {
  app = await startApp();
  const { updateTicket } = app.store.dispatch.ticket;
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(updateTicket(payload)).rejects.toThrow();
  expect(app.reports).toEqual([{ kind: 'error', text: 'notifications:ticket.error' }]);
  app.device.broken.clear();
  await updateTicket(payload);
  // The same payload again stands for a try that is repeated though the one before went through.
  // The ticket id comes with the payload, so the lists below must still have one entry each.
  await updateTicket(payload);
  expect(await list('Ticket')).toMatchObject([
    { TicketId: 'new', Title: 'Leaks', ObjectId: 'O', CreatedBy: 'ada@example.com' },
  ]);
  // The status belongs to the ticket by its key, `Ticket~` and the ticket's id.
  // `selectIsTicketLocked` looks it up by that key, and a ticket without a status would by default
  // count as closed.
  expect(await list('Status')).toMatchObject([{ StatusId: 'Ticket~new', StatusCategoryKey: 'OPEN' }]);
  expect(await list('ObjectRelation')).toMatchObject([
    { FromObjectId: 'O', ToObjectId: 'new', LinkType: 'FOLLOW_UP' },
  ]);
});

test('an edit changes only what the user has changed, also in an older copy', async () => {
  const Actions = [
    { ActionId: '1', ActionCode: 'oil' },
    { ActionId: '2', ActionCode: 'seal' },
  ];
  const stored = { TicketId: 'old', CreatedBy: 'ben', Title: 'Noise', ObjectId: 'X', Actions };
  app = await startApp({ records: { Ticket: [stored] } });
  // The office's description reaches the pool after the form's copy was made, so `initial` still
  // has an empty one. The edit leaves that field as it is in `initial`, and the empty value must
  // not overwrite the newer text.
  await Api.patch('Ticket', { ...stored, Description: 'by the office' }, '_old');
  const lists = { ...toSubItems(stored), Items: [], Tasks: [] };
  const initial = { ...values, ...lists, Details: { ...values.Details, Title: 'Noise' } };
  const [first, ...others] = initial.Actions;
  const edited = {
    ...initial,
    Details: { ...initial.Details, Title: 'Loud noise' },
    Actions: [{ ...first, IsDeleted: true }, ...others],
  };
  await app.store.dispatch.ticket.updateTicket({
    ...payload,
    ticketId: 'old',
    initial,
    values: edited,
    creationType: '',
  });
  expect(await app.store.dispatch.ticket.getTicket('old')).toMatchObject({
    Title: 'Loud noise',
    Description: 'by the office',
    CreatedBy: 'ben',
    ObjectId: 'X',
    Actions: [
      { ActionId: '1', ActionCode: 'oil', IsDeleted: true },
      { ActionId: '2', ActionCode: 'seal' },
    ],
  });
  expect(await app.store.dispatch.ticket.getTicket('gone')).toBeUndefined();
  expect(app.reports.at(-1)).toEqual({ kind: 'error', text: 'notifications:ticket.notFound' });
});

test('a damage ends when the user says, or an hour after its start where the form does not ask for that', () => {
  const start = { ...values, Damage: { ...values.Damage, StartDate: 10, EndDate: 20 } };
  const endOf = (Damage: Partial<TicketFormValues['Damage']>, isDamageEndShown: boolean, isEdit = false) => {
    const held = { DamageDetails: { DamageStartDate: 10, DamageEndDate: 20 } };
    const given = { ...start, Damage: { ...start.Damage, ...Damage } };
    const more = { held: isEdit ? held : {}, isDamageEndShown };
    return getTicketChanges(given, isEdit ? start : undefined, more).DamageDetails?.DamageEndDate;
  };
  expect(endOf({}, true)).toBe(20);
  expect(endOf({ EndDate: null }, true)).toBeUndefined();
  // The end of 20 doesn't count where the form doesn't show it: start 10 plus 3,600,000
  // milliseconds gives 3,600,010.
  expect(endOf({}, false)).toBe(3_600_010);
  // In an edit that leaves the start alone, the stored end of 20 stays, though the form doesn't
  // show it.
  expect(endOf({ HasBreakDown: true }, false, true)).toBe(20);
});

test('after a try that stored only a part, the next one adds nothing twice', async () => {
  const Tasks = [{ TaskCode: 'clean' }, { TaskCode: 'paint' }];
  app = await startApp({ records: { Ticket: [{ TicketId: 'old', Title: 'Noise', Tasks }] } });
  const { broken } = app.device;
  /** Only the first record is stored. */
  async function failHalfway(given: TicketPayload) {
    let writes = 0;
    // Replaces the lookup of the set by a count: the first write compares 1 > 1 and passes, the
    // second compares 2 > 1 and fails, as do later ones. Calls with other names aren't counted.
    broken.has = name => name === 'insertOrUpdateBusinessObject' && ++writes > 1;
    await expect(app.store.dispatch.ticket.updateTicket(given)).rejects.toThrow();
    broken.has = () => false;
  }
  const task = (code: string) => ({ Task: { code, group: '' } });
  const store = async (given: TicketPayload) => {
    await app.store.dispatch.ticket.updateTicket(given);
    const { Title, Tasks } = (await Api.get('Ticket', given.ticketId)) ?? {};
    return [Title, ...(Tasks ?? []).map(({ TaskCode }) => TaskCode)];
  };

  const created = { ...payload, values: { ...values, Tasks: [task('oil')] } };
  await failHalfway(created);
  // Without a status nobody could edit it.
  expect(await Api.get('Ticket', 'new')).toBeUndefined();
  expect(await store(created)).toEqual(['Leaks', 'oil']);

  const initial = {
    ...values,
    ...toSubItems({ Tasks }),
    Details: { ...values.Details, Title: 'Noise' },
  };
  const [clean, paint] = initial.Tasks;
  const edit = (Title: string, ...codes: string[]) => ({
    ...payload,
    ticketId: 'old',
    initial,
    creationType: '' as const,
    values: {
      ...initial,
      Details: { ...initial.Details, Title },
      Tasks: [{ ...clean, TaskDescription: 'twice' }, ...(paint ? [paint] : []), ...codes.map(task)],
    },
  });
  // The second try takes back the title and the task of the first. `Noise` is also the title in
  // `initial`, so a comparison with `initial` alone would see no change and could leave `Loud
  // noise` in the pool.
  await failHalfway(edit('Loud noise', 'oil'));
  expect(await store(edit('Noise', 'grease'))).toEqual(['Noise', 'clean', 'paint', 'grease']);
});

test('each owner stores and drops only its own staged tickets', async () => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  // One owner's name begins with the other's. The `~` after the owner keeps them apart:
  // `task-10~question` starts with `task-1`, but not with `task-1~`.
  await dispatch.ticket.addStagedTicket({
    [toStagingKey('task-1', 'question')]: payload,
    [toStagingKey('task-10', 'question')]: { ...payload, ticketId: 'other' },
  });
  const { ids, changes, finish } = await takeStaged('task-1');
  expect(ids).toEqual({ question: 'new' });
  // Taking doesn't unstage. If the save failed, the ticket would still be there for the next try.
  expect(getStagedOf(getState(), 'task-1')).toHaveLength(1);
  // The user raises another one before the record is stored that names the first.
  await dispatch.ticket.addStagedTicket({
    [toStagingKey('task-1', 'next')]: { ...payload, ticketId: 'next' },
  });
  await save(changes);
  // Drops just the payloads that were taken, compared by identity. `next` was staged after that
  // and so remains for a later save.
  finish();
  expect(getStagedOf(getState(), 'task-1').map(([answerId]) => answerId)).toEqual(['next']);
  dropStaged('task-1');
  expect(Object.keys(getState().ticket.stagedTickets)).toEqual(['task-10~question']);
});

test('a draft brings back its staged tickets, except those that were stored or raised anew meanwhile', async () => {
  app = await startApp({ records: { Ticket: [{ TicketId: 'stored' }] } });
  const { dispatch, getState } = app.store;
  const toStaged = (answerId: string, ticketId = answerId) =>
    [answerId, { ...payload, ticketId }] as [string, TicketPayload];
  const [, newer] = toStaged('again', 'newer');
  dispatch.ticket.addStaged({ [toStagingKey('task', 'again')]: newer });
  // `again` is skipped because its key is staged already. `stored` is staged and then dropped, as
  // the pool has a ticket with that id. `lost` is the one that comes back. The arrow function
  // around `toStaged` keeps the index of `map` from becoming the ticket id.
  await bringBackStaged(
    'task',
    ['again', 'stored', 'lost'].map(id => toStaged(id)),
  );
  expect(getStagedOf(getState(), 'task')).toEqual([['again', newer], toStaged('lost')]);
});

test('an order shows the tickets from which it was created', async () => {
  app = await startApp({ records: { Ticket: [{ TicketId: 'a' }, { TicketId: 'b' }, { TicketId: 'c' }] } });
  const { dispatch, getState } = app.store;
  // The order itself names ticket `c`, which counts as long as no relation tells the origin.
  dispatch.orders.addOrders({ O: { OrderId: 'O', TicketId: 'c' } });
  dispatch.orders.setSelectedId('O');
  const show = async () => {
    await dispatch.ticket.getOriginTickets();
    return selectTicketByOrderId(getState(), 'O').map(({ TicketId }) => TicketId);
  };
  expect(await show()).toEqual(['c']);
  // The relation runs from the ticket to the order. Once it is there, `a` takes the place of `c`
  // and isn't added to it.
  const origin = { FromObjectId: 'a', FromObjectType: 'Ticket', ToObjectId: 'O', LinkType: 'ORIGIN_OF' };
  dispatch.objectRelation.setObjectRelation({ O: { R: origin } });
  expect(await show()).toEqual(['a']);
});

test('a ticket from a history keeps the pictures that came with it, also after an edit, but for deleted ones', async () => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  const picture = { key: 'photo', uri: '', ObjectId: 'far', ObjectType: 'Ticket' };
  const deleted = { ...picture, key: 'deleted' };
  // The record is created just to be deleted, so that the device knows of the deletion when the
  // history brings the picture along again.
  await Api.patch('Attachment', { DocumentId: 'deleted', ObjectId: 'far' }, 'deleted');
  await Api.delete('Attachment', 'deleted');
  dispatch.attachments.replaceAttachments({ objectId: 'far', found: [picture, deleted] });
  const edit = { ...values, Details: { ...values.Details, Title: 'Still leaks' } };
  const opened = { TicketId: 'far', Title: 'Leaks' };
  const change = { ...payload, ticketId: 'far', initial: values, values: edit, opened };
  await dispatch.ticket.updateTicket(change);
  await loadOpenTicket(dispatch, 'far');
  expect(selectAttachments(getState(), 'far', 'Ticket')).toEqual([picture]);

  // The cloud has to hear of the deletion, although the device had no record of the picture.
  await dispatch.ticket.updateTicket({ ...change, removedPictureIds: ['photo'] });
  expect(selectAttachments(getState(), 'far', 'Ticket')).toEqual([]);
  expect(await Api.get('Attachment', 'photo')).toMatchObject({
    ObjectId: 'far',
    ChangeControl: { Deleted: 'X' },
  });
});

test('only active statuses can be chosen, also if the back end sends flags as 0 and 1', async () => {
  // Sorting orders fall with the index: true gets 0, false gets -1, 1 gets -2 and 0 gets -3. Of
  // the active ones, 1 therefore comes before true, which shows that the result is sorted and not
  // just filtered.
  const toStatusType = (IsActive: unknown, index: number) =>
    ({ StatusCategoryTypeId: `${IsActive}`, ObjectType: 'Ticket', IsActive, SortingOrder: -index }) as object;
  app = await startApp({ records: { StatusCategoryType: [true, false, 1, 0].map(toStatusType) } });
  const offered = await readTicketStatusTypes();
  expect(offered.map(({ StatusCategoryTypeId }) => StatusCategoryTypeId)).toEqual(['1', 'true']);
});

test('a card shows the extension fields that can be seen when its ticket is open', async () => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  const settings = { Organizations: [''], TicketTypes: ['T1'] };
  const shown = { 'Ticket~ExtensionFieldTwo': { IsVisible: true } };
  // Just the EDIT settings make the second field visible. The card has to follow them and not
  // those for CREATE, and the first field stays out although the ticket has a value for it.
  dispatch.ticketSettings.setTicketSettings({
    CREATE: { ...settings, Type: 'CREATE' },
    EDIT: { ...settings, Type: 'EDIT', ExtensionField: shown },
  });
  const ticket = { TicketType: 'T1', ExtensionFieldOne: ['3'], ExtensionFieldTwo: ['Roof'] };
  expect(selectTicketExtensions(getState(), ticket)).toEqual(['Roof']);
});
