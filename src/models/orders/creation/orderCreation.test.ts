/*
 * Runs the creation of orders from the dispatched effect to the records in a simulated cloud, with
 * `startApp` providing both the app and that cloud. `begin` must come first in a test: it starts
 * the app, fills the variables that the helpers share and loads the settings. A test then steers
 * the cloud through `refused`, `busy` and the switches of `app.device`, and compares the stored
 * queue, the requests and the cloud's records. The first group covers orders that wait in the
 * queue, the last one those whose records are made on the device.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { Api } from '~/core/api';
import { registerDialogs } from '~/core/dialogs';
import { GlobalContext } from '~/core/globalContext';
import { selectNeedsSync } from '~/core/models/appError';
import { ESync } from '~/core/sync';
import type { RecordOf } from '~/schema';
import { Refusal } from '~host/cloud';
import { writeOrder } from '~host/cloud/orders';
import { startApp } from '~tests/app';
import { selectAttachments } from '../../attachments/attachments';
import { selectOrder } from '../orders';
import type { LocalWorkOrder } from './newOrder';
import { offerAgain, registerCorrection } from './refusedOrders';

const ada = 'ada@example.com';
const start = Date.parse('2024-05-02T08:30:00Z');
/**
 * `Data` is also the text by which the test of the busy flag recognises the request that carries
 * the picture.
 */
const picture = {
  Data: btoa('leak'),
  Extension: 'png',
  Description: 'Leak',
  MetaInformation: { MimeType: 'image/png' },
};
/**
 * The end is one millisecond after the start, so a queued order is sent with 08:30:00.000Z and
 * 08:30:00.001Z. `more` comes last and can therefore replace any of these fields, such as
 * `images`.
 */
const newOrder = (Title: string, more = {}) => ({
  Title,
  OrderTypeId: 'PM',
  StartDate: start,
  EndDate: start + 1,
  images: [],
  ...more,
});

let app: Awaited<ReturnType<typeof startApp>>;
/** The texts of the dialogs that the user has seen. */
let messages: string[];
/** The button that the user presses in the next one. Without it the user just closes the dialog. */
let press: string | undefined;
/** The titles of the orders that the cloud refuses. */
let refused: string[];
/** The titles of those for which it has no time. */
let busy: string[];
afterEach(() => app.stop());

/**
 * `creation` is merged into the record of the creation settings, for example `Fields` that hide
 * the end date. The lists of titles are emptied here, so nothing that one test refuses reaches the
 * next.
 */
async function begin(creation = {}) {
  refused = [];
  busy = [];
  const settings = {
    WorkOrderSettings: [{ WorkOrderSettingsId: 's', RelevantOrderTypes: ['PM'], Organizations: ['home'] }],
    WorkOrderCreationSettings: [{ WorkOrderCreationSettingsId: 'c', OrderTypes: ['PM'], ...creation }],
  };
  app = await startApp({
    user: { Email: ada, MainOrganizationId: 'home' },
    records: settings,
    cloud: {
      answers: {
        'write-work-orders-mobile': (asked: Parameters<typeof writeOrder>[0], caller) => {
          // A 503 leaves the queued order without a refusal, while the 422 below is kept as its
          // reason and shown to the user. A title in both lists counts as busy.
          if (busy.includes(asked.title)) throw new Refusal(503, 'Busy.');
          if (refused.includes(asked.title)) throw new Refusal(422, 'The asset is locked.');
          return writeOrder(asked, caller);
        },
      },
    },
  });
  messages = [];
  registerDialogs({
    showModal: ({ children }) => void messages.push(children),
    showAlert(_title, text, buttons, _cancelable, onCancel) {
      messages.push(text);
      const pressed = buttons.find(button => button.text === press);
      // A press counts for one dialog. If several orders are refused in a run, the first dialog
      // gets the button and the next one is just closed, unless the test sets `press` again.
      press = undefined;
      if (pressed) pressed.onPress();
      else onCancel?.();
    },
    // Resolves at once, so that no dialog is held back. One test replaces this to choose the
    // moment itself.
    untilInLists: async () => undefined,
  });
  await app.store.dispatch.workOrderSettings.getWorkOrderSettings();
  await app.store.dispatch.workOrderCreationSettings.getWorkOrderCreationSettings();
}

const create = (title: string, more = {}) => app.store.dispatch.orders.createWorkOrder(newOrder(title, more));
const send = () => app.store.dispatch.orders.uploadLocalWorkOrders();
/**
 * Empties the reports while reading them, so a second call answers only what has come since the
 * first.
 */
const told = () => app.reports.splice(0).map(({ text }) => text.replace('notifications:', ''));
/** Waits for the messages of what goes on in the background. */
async function untilTold(...texts: string[]) {
  // Waits for the number first, because `told` removes what it reads: polling with it would lose
  // the messages that arrive early. A surplus message fails here as well.
  await expect.poll(() => app.reports).toHaveLength(texts.length);
  expect(told()).toEqual(texts);
}
/**
 * Reads the stored queue and not the state of the app. It includes the orders of other users and
 * those that are in the cloud already but still wait for their pictures to be stored.
 */
const waiting = async () =>
  ((await GlobalContext.read<LocalWorkOrder[]>('WorkOrders')) ?? []).map(({ title }) => title);
/**
 * Counts attempts, so an order that is sent twice appears twice here, even if the cloud has
 * created it once.
 */
const asked = () =>
  app.device.requests
    .filter(({ name }) => name === 'write-work-orders-mobile')
    .map(({ payload }) => (payload as LocalWorkOrder).title);
const made = () => app.device.cloud.records.list('WorkOrder').map(({ Title }) => Title);

/** From now on the cloud only answers once the answered function is called. */
function holdAnswers() {
  // The function given to a promise runs immediately, so `answer` is already the real one when it
  // is returned below.
  let answer = () => {};
  const answered = new Promise<void>(resolve => {
    answer = resolve;
  });
  // All requests share one promise, so a single call releases them together, and later ones pass
  // without a delay. The cloud does its work before it waits: an order can be in its records while
  // the device still knows nothing of it.
  app.device.cloud.delay = () => answered;
  return answer;
}

describe('an order that is created in the cloud', () => {
  it('waits on the device while there is no connection', async () => {
    await begin();
    app.device.goOffline();
    await create('Leak', {
      extensions: { ExtensionFieldOne: 'red', ExtensionFieldTwo: '', ExtensionFieldThree: [] },
      images: [picture],
    });
    await untilTold('workOrder.addedOffline');
    // The order is stored, and no request was even attempted.
    expect([await waiting(), asked()]).toEqual([['Leak'], []]);

    app.device.goOnline();
    expect(await send()).toBe(true);
    expect(await waiting()).toEqual([]);
    const [{ payload } = {}] = app.device.requests;
    // The two empty extension fields are missing here and the single value has become a list. The
    // picture is missing too, since `send` takes the images and the relation out of what it asks
    // for.
    expect(payload).toEqual({
      userId: ada,
      source: 'CLO',
      organizationId: 'home',
      orderTypeId: 'PM',
      title: 'Leak',
      startDate: '2024-05-02T08:30:00.000Z',
      endDate: '2024-05-02T08:30:00.001Z',
      createdOn: expect.any(Number),
      extensionFieldOne: ['red'],
      workOrderTasks: [
        {
          taskId: expect.any(String),
          taskCounter: '0010',
          title: 'Leak',
          duration: '60',
          durationUnit: 'MIN',
          checkListIds: [],
          workPermitCheckListIds: [],
          workCompleteCheckListIds: [],
          isFromOrderCreation: true,
          organizationId: 'home',
        },
      ],
    });
  });

  it('appears at once when the device is online, with its pictures and its relation', async () => {
    await begin();
    const { orders, workOrderSchedulingAssignment } = app.store.dispatch;
    // A follow-up takes the selected order as the start of its relation, so the selection has to
    // be made before the order is created.
    orders.setSelectedId('open');
    workOrderSchedulingAssignment.setSelectedId('open too');
    await create('Leak', {
      isFollowUp: true,
      images: [{ ...picture, DocumentId: 'staged', isStaged: true }],
    });
    // This message comes after the download of the new order, which is why the state can be read
    // below without polling.
    await untilTold('workOrder.added');

    const [order] = Object.values(app.store.getState().orders.byId);
    expect(order?.Title).toBe('Leak');
    const [relation] = (await Api.get('ObjectRelation'))?.values() ?? [];
    expect(relation).toMatchObject({
      FromObjectId: 'open',
      LinkType: 'FOLLOW_UP',
      ToObjectId: order?.OrderId,
    });

    const [assignment] = Object.values(app.store.getState().workOrderSchedulingAssignment.byId);
    orders.setSelectedId(order?.OrderId ?? '');
    workOrderSchedulingAssignment.setSelectedId(assignment?.WorkOrderSchedulingAssignmentId ?? '');
    await app.store.dispatch.attachments.getAttachments();
    const [held, ...others] = selectAttachments(app.store.getState(), order?.OrderId ?? '');
    expect(others).toEqual([]);
    // The assignment is empty because the cloud made it: `trySending` passes only the id of the
    // order to `toBelongingChanges`, which then uses its default.
    expect(held).toMatchObject({
      Description: 'Leak',
      OrganizationId: 'home',
      WorkOrderSchedulingAssignmentId: '',
      MetaInformation: { OrderId: order?.OrderId },
    });
    // The id from the form must not survive. `toBelongings` copies four fields of a picture, and a
    // new id is given when it is stored.
    expect(held?.key).not.toBe('staged');
  });

  it('tells the user once in each run of the app why it was refused, and is sent again with each reload', async () => {
    await begin();
    refused = ['Bad'];
    await create('Bad');
    await untilTold('workOrder.error');
    // This run sends 'Bad' once more, before 'Good'. It is refused for the same reason, which must
    // neither show a second dialog nor hold 'Good' back.
    await create('Good');
    await untilTold('workOrder.added');
    // Emptied here, so that the comparison further down counts only the dialogs after the restart.
    expect(messages.splice(0)).toEqual(['Bad: The asset is locked.']);
    await app.restart();
    app.device.goOffline();
    // Even without a connection a run ends by offering the refused orders that it finds in the
    // queue. Three runs follow the restart, and together they may show one dialog.
    expect([await send(), await send()]).toEqual([false, false]);
    app.device.goOnline();
    expect(await send()).toBe(false);
    expect(messages).toEqual(['Bad: The asset is locked.']);
    refused = [];
    await app.store.dispatch.app.syncAppData(ESync.ORDER);
    const listed = () => Object.values(app.store.getState().orders.byId).map(({ Title }) => Title);
    await expect.poll(listed).toEqual(['Good', 'Bad']);
  });

  it('can be corrected after it was refused, or discarded', async () => {
    await begin();
    app.store.dispatch.orders.setSelectedId('open');
    refused = ['Bad', 'Worse'];
    app.device.goOffline();
    await create('Bad', { isFollowUp: true, images: [picture] });
    await create('Worse', { images: [picture] });
    await create('Late');
    await untilTold('workOrder.addedOffline', 'workOrder.addedOffline', 'workOrder.addedOffline');
    // The relation was fixed when the order was created. If the correction looked at the selection
    // again, it would start from 'another' and the last comparison of this test would fail.
    app.store.dispatch.orders.setSelectedId('another');

    const forms: (string | undefined)[][] = [];
    // Plays the part of the form that opens for a refused order.
    registerCorrection(async order => {
      // While the form is open, the order isn't sent, whatever the cloud thinks of it by now.
      refused = ['Worse'];
      // The cloud would accept 'Bad' by now, but it is in hand and `sendQueue` passes over it.
      // Only 'Late' gets through.
      await send();
      forms.push(made());
      app.device.goOffline();
      // The correction takes the place of 'Bad', so it stands before 'Worse' and not at the end of
      // the queue.
      await create('Better', { images: order.images, refused: order });
      forms.push(await waiting());
      refused = ['Worse', 'Better'];
    });
    press = 'Edit Work Order';
    app.device.goOnline();
    await send();
    await expect.poll(() => forms).toEqual([['Late'], ['Better', 'Worse']]);
    await expect
      .poll(() => messages.splice(0))
      .toEqual(['Bad: The asset is locked.', 'Worse: The asset is locked.']);

    // The corrected order is refused for the same reason, and the user asks to send everything.
    app.device.goOnline();
    // Two runs refuse both orders twice, yet only the reason of 'Better' is new to the user.
    await send();
    await send();
    expect(messages.splice(0)).toEqual(['Better: The asset is locked.']);
    refused = ['Worse'];
    // Makes the refusals that were already shown count as new. Without it no dialog would appear
    // for 'Worse', and there would be no button to discard it.
    offerAgain();
    press = 'Discard Work Order';
    await send();
    await expect.poll(waiting).toEqual([]);
    const { records } = app.device.cloud;
    // 'Late' was created first, so the corrected order is the second record. The single attachment
    // below also shows that the picture of 'Worse' was discarded with it.
    const [, better] = records.list('WorkOrder');
    expect(made()).toEqual(['Late', 'Better']);
    await expect.poll(() => records.list('Attachment')).toMatchObject([{ ObjectId: better?.OrderId }]);
    expect(records.list('ObjectRelation')).toMatchObject([
      { FromObjectId: 'open', ToObjectId: better?.OrderId },
    ]);
  });

  it('is not offered for correction if the cloud creates it after all', async () => {
    await begin();
    refused = ['Bad'];
    let enterLists = () => {};
    const inLists = new Promise<void>(resolve => {
      enterLists = resolve;
    });
    // Holds the dialog about the first refusal back until the order is on its way again.
    registerDialogs({ untilInLists: () => inLists });
    await create('Bad');
    await untilTold('workOrder.error');
    refused = [];
    const answer = holdAnswers();
    const sent = send();
    // From here on the order exists in the cloud, while the queue on the device still shows it as
    // refused.
    await expect.poll(made).toEqual(['Bad']);
    // Lets the offer go on while the answer is outstanding. `takeInHand` waits for the order that
    // is being sent and then searches again, so a refusal that has been settled meanwhile is
    // dropped.
    enterLists();
    app.device.cloud.delay = undefined;
    answer();
    expect(await sent).toBe(true);
    expect(messages).toEqual([]);
  });

  it('is created exactly once, whatever happens to the queue', async () => {
    await begin();
    app.device.goOffline();
    await create('Crash');
    await create('Refused');
    await create('Pictured', { images: [picture] });
    app.device.goOnline();
    refused = ['Refused'];

    // The app is closed before the answer arrives.
    app.device.cloud.delay = () => new Promise(() => undefined);
    // Not awaited, because with this delay the run can't end.
    send();
    await expect.poll(made).toEqual(['Crash']);
    app.device.cloud.delay = undefined;
    // The queue still holds 'Crash', so it is sent a second time. The list of created orders below
    // must show it only once all the same.
    await app.restart();

    // The picture can't be stored yet, and two reloads send the queue at the same time.
    app.device.broken.add('insertOrUpdateBusinessObject');
    // 'Pictured' is created and its id is stored in the queue, but then the save of its picture
    // fails. So it stays behind with an id, next to 'Refused'.
    expect(await Promise.all([send(), send()])).toEqual([false, false]);
    expect([await waiting(), made()]).toEqual([
      ['Refused', 'Pictured'],
      ['Crash', 'Pictured'],
    ]);

    app.device.broken.clear();
    refused = [];
    // The three runs overlap and have to take turns. 'Pictured' already has its id, so only its
    // picture is stored now and no second request goes out.
    await Promise.all([send(), create('Late'), send()]);
    expect(await waiting()).toEqual([]);
    expect(made()).toEqual(['Crash', 'Pictured', 'Refused', 'Late']);
    expect(asked().filter(title => title === 'Pictured')).toHaveLength(1);
    const pictured = app.device.cloud.records.list('WorkOrder')[1];
    await expect
      .poll(() => app.device.cloud.records.list('Attachment'))
      .toMatchObject([{ ObjectId: pictured?.OrderId }]);
  });

  it('holds no other one back if a firewall refuses it, which gives no reason', async () => {
    await begin();
    const { cloud } = app.device;
    const { line } = cloud;
    // Answers a bare 403 for the one order and passes everything else on. The order then gets a
    // general text as its reason, since the answer has none.
    cloud.line = async (request, ...rest) =>
      JSON.stringify(request).includes('Shut down') ? { status: 403 } : line(request, ...rest);
    app.device.goOffline();
    await create('Shut down');
    await create('Good');
    app.device.goOnline();
    expect(await send()).toBe(false);
    expect([await waiting(), made()]).toEqual([['Shut down'], ['Good']]);
    expect(messages).toEqual(['Shut down: Something is wrong, try again later']);
  });

  it('is not offered for correction while the cloud is overloaded, and holds no other one back', async () => {
    await begin();
    const needsSync = () => selectNeedsSync(app.store.getState());
    busy = ['First'];
    app.device.goOffline();
    await create('First');
    await create('Second');
    app.device.goOnline();
    expect(await send()).toBe(false);
    // No dialog appears, as a 503 says nothing about the order itself. The run goes on to
    // 'Second', because only a missing connection or session ends it.
    expect([await waiting(), made(), messages]).toEqual([['First'], ['Second'], []]);
    await app.store.dispatch.app.syncApp();
    // The sync leaves 'First' unsent, so the mark has to stay. It goes once a run leaves the queue
    // empty.
    expect(needsSync()).toBe(true);
    busy = [];
    expect(await send()).toBe(true);
    expect([made(), needsSync()]).toEqual([['Second', 'First'], false]);
  });

  // The interruptions are functions because `app` isn't set until `begin` has run inside the test.
  it.each([
    ['without a connection', () => (app.device.cloud.offline = true), []],
    [
      'after the session was refused',
      () => app.device.cloud.endSessions(),
      ['Your account could not be authenticated!'],
    ],
  ])('is not sent after another one %s', async (_, interrupt, told) => {
    await begin();
    app.device.goOffline();
    await create('First');
    await create('Second');
    app.device.goOnline();
    interrupt();
    expect(await send()).toBe(false);
    // Somebody who is logged out is told afterwards.
    await expect.poll(() => messages).toEqual(told);
    // One request may have gone out before the interruption was noticed, but the second order must
    // not follow it.
    expect(asked().length).toBeLessThan(2);
  });

  it('is not sent by another user', async () => {
    await begin();
    app.device.goOffline();
    await create('Hers');
    app.device.goOnline();
    app.store.dispatch.app.setUser({ Email: 'bob@example.com' });
    // `readOwn` leaves out the orders of other users, so for this user the queue counts as empty
    // although 'Hers' is still stored.
    expect(await send()).toBe(true);
    expect([await waiting(), asked()]).toEqual([['Hers'], []]);
  });
});

it.each([
  ['in the cloud', {}],
  ['on the device', { hasDirectProcessing: true }],
])(
  'the pictures of an order that is created %s have a busy flag, and a mark if the line breaks',
  async (_, more) => {
    await begin();
    const { cloud } = app.device;
    let breakLine = () => {};
    // Stops only the request that carries the data of the picture. The order itself goes through,
    // so the flags below concern the picture alone.
    cloud.delayRequest = request =>
      JSON.stringify(request).includes(picture.Data) &&
      request.path === 'integrations' &&
      new Promise((_, reject) => {
        // Until that request is made, `breakLine` does nothing.
        breakLine = () => reject(new Error('The line broke.'));
      });
    await create('Leak', { images: [picture], ...more });
    const read = () => {
      const { loading, appError } = app.store.getState();
      return [loading.effects.app.sendRecords, appError.syncError];
    };
    await expect.poll(read).toEqual([true, false]);
    breakLine();
    // The busy flag has to go even though the request failed, and the mark tells that something is
    // still unsent.
    await expect.poll(read).toEqual([false, true]);
  },
);

describe('an order that is created on the device', () => {
  const direct = { hasDirectProcessing: true };

  it.each([
    [true, start + 1],
    [false, undefined],
  ])('has an end if the form asks for one: %s', async (IsVisible, EndDate) => {
    await begin({ Fields: [{ Key: 'END_DATE', IsVisible }] });
    const order = await create('Leak', { ...direct, CheckListIds: ['c'], images: [picture] });
    // Read without waiting: an order that is created on the device is reported before `create`
    // answers.
    expect(told()).toEqual(['workOrder.added']);

    const state = app.store.getState();
    const [assignment] = Object.values(state.workOrderSchedulingAssignment.byId);
    const [task] = Object.values(state.tasks.byId);
    expect(order).toMatchObject({ Title: 'Leak', WorkOrderTasks: [{ TaskId: task?.TaskId }] });
    expect(Object.values(state.orders.byId)).toMatchObject([{ Title: 'Leak' }]);
    expect(Object.values(state.orders.byId)[0]?.EndDate).toBe(EndDate);
    expect(task).toMatchObject({ Title: 'Leak', CheckListIds: ['c'], IsFromOrderCreation: true });
    // The assignment lasts one hour, 3,600,000 milliseconds, whether or not the form asks for an
    // end. From 08:30 it runs until 09:30.
    expect(assignment).toMatchObject({ UserId: ada, EndDate: start + 3_600_000, TaskIds: [task?.TaskId] });
    await expect
      .poll(() => app.device.cloud.records.list('Attachment'))
      .toMatchObject([{ WorkOrderSchedulingAssignmentId: assignment?.WorkOrderSchedulingAssignmentId }]);
    expect(made()).toEqual(['Leak']);
  });

  it('is stored with its pictures before anything is sent, since sending may take minutes', async () => {
    await begin();
    const answer = holdAnswers();
    await create('Leak', { ...direct, images: [picture] });
    await create('Drip', { images: [picture] });
    // Only the picture of 'Leak' is a record by now. That of 'Drip' waits inside its queued order
    // until the cloud has answered an id.
    expect((await Api.get('Attachment'))?.size).toBe(1);
    expect(await waiting()).toEqual(['Drip']);
    await expect.poll(() => app.device.requests.length).toBeGreaterThan(0);
    answer();
    await expect.poll(made).toEqual(expect.arrayContaining(['Leak', 'Drip']));
  });

  it('is open at once, and work that begins while it is sent arrives', async () => {
    await begin();
    const answer = holdAnswers();
    await create('Leak', direct);
    const { workOrderSchedulingAssignment, status } = app.store.getState();
    const [id = ''] = Object.keys(workOrderSchedulingAssignment.byId);
    // The app already shows the status as open, while the stored record that goes to the cloud
    // still says dispatched.
    expect([status[id]?.MobileStatus, (await Api.get('Status', id))?.MobileStatus]).toEqual([
      'OPEN',
      'DISPATCHED',
    ]);
    await expect.poll(() => app.device.requests.length).toBeGreaterThan(0);
    // Changes the status while the first upload is unanswered. The end of that upload must not
    // undo this change or leave it unsent.
    await app.store.dispatch.status.storeStatus({ id, status: 'IN_PROGRESS' });
    answer();
    await expect.poll(() => app.device.cloud.records.get('Status', id)?.MobileStatus).toBe('IN_PROGRESS');
  });

  it('can take the place of a refused one in the queue', async () => {
    await begin();
    refused = ['Bad'];
    await create('Bad');
    await untilTold('workOrder.error');
    const [held] = (await GlobalContext.read<LocalWorkOrder[]>('WorkOrders')) ?? [];
    app.device.broken.add('insertOrUpdateBusinessObject');
    // Taking 'Bad' out of the queue and storing the new records is one save. If it fails, the
    // refused order has to be there still, or the user would lose both.
    await expect(create('Better', { ...direct, refused: held })).rejects.toThrow();
    expect(await waiting()).toEqual(['Bad']);
    app.device.broken.clear();
    await create('Better', { ...direct, refused: held });
    expect(await waiting()).toEqual([]);
    await expect.poll(made).toEqual(['Better']);
  });

  it('stays in the list after the cloud has refused it, and can be corrected', async () => {
    await begin();
    app.device.goOffline();
    const { OrderId = '' } = (await create('Leak', direct)) as RecordOf<'WorkOrder'>;
    const { refuse } = app.device.cloud;
    // The cloud refuses by the id of the record here, not by the title as in the queue tests.
    refuse[OrderId] = 422;
    app.device.goOnline();
    const shown = () => selectOrder(app.store.getState(), OrderId);
    // Uploads first and then reloads everything, so an order that the cloud doesn't have could
    // drop out of the list at the second step.
    const sync = async () => {
      await app.store.dispatch.app.syncApp();
      await app.store.dispatch.app.syncAppData(ESync.FULL);
    };
    await sync();
    expect([messages, shown().Title]).toEqual([
      [expect.stringContaining('The office refuses this.')],
      'Leak',
    ]);
    app.store.dispatch.orders.setSelectedId(OrderId);
    await app.store.dispatch.orders.editOrder({ Description: 'Drips' });
    await sync();
    expect(shown()).toMatchObject({ Title: 'Leak', Description: 'Drips' });
    delete refuse[OrderId];
    await app.store.dispatch.orders.editOrder({ Priority: 'high' });
    await sync();
    const corrected = { Title: 'Leak', Description: 'Drips', PriorityId: 'high' };
    // The last edit changed only the priority. The title and the description were refused before
    // and must still arrive with it.
    expect(app.device.cloud.records.list('WorkOrder')).toMatchObject([corrected]);
    expect(messages).toHaveLength(2);
  });

  it('is created completely or not at all', async () => {
    await begin();
    app.device.broken.add('insertOrUpdateBusinessObject');
    await expect(create('Leak', direct)).rejects.toThrow();
    expect(told()).toEqual(['workOrder.error']);
    app.device.broken.clear();
    // The task is one of several records in the save, so none of it may remain when the save
    // fails.
    expect((await Api.get('WorkOrderTask'))?.size).toBe(0);
  });
});
