/*
 * Has two devices record about the same order, meter and request against one cloud, and checks
 * what they show once they have synced. The first is Ada's, the second Bob's or another one of
 * hers. Three tables feed the three tests: `cases` with entries that must all survive, `cleared`
 * with values that one of the two empties, and `corrections` with edits that contradict each
 * other. Their steps and reads go through the one shared store and name no device, so a test
 * awaits `on(device)` before it runs them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { store } from '~/core/store';
import { selectReplacedDevice } from '~/features/meters/models/deviceReplacement';
import { addNote, editNote, removeNote, selectDeviceNotes } from '~/features/meters/Notes/notes';
import { getStartValues } from '~/features/tickets/Form/startValues';
import { selectConfirmedEntries } from '~/models/assets/listEntries';
import { selectChangedAsset } from '~/models/assets/pendingChanges';
import { selectWosaAttachments } from '~/models/attachments/attachments';
import { selectChecklist } from '~/models/checklists/checklist';
import { selectJoinedAnswers } from '~/models/checklists/checklistData';
import { findPictures } from '~/models/checklists/joinAnswers';
import type { AnswerChanges } from '~/models/checklists/storeAnswers';
import { selectReadings } from '~/models/readings/measuringDocuments';
import { selectSmartFormData, selectSmartForms } from '~/models/smartForms/smartForm';
import { openForm } from '~/models/smartForms/writeForm';
import type { TicketFormValues } from '~/models/tickets/ticketFields';
import { ChecklistTypes } from '~/schema';
import type { Records } from '~host/cloud';
import { checklistOf } from '~tests/checklist';
import { startTwoDevices } from '~tests/twoDevices';

const { TEXT, UPLOAD } = ChecklistTypes;
const ADA = 'ada@example.com';
const BOB = 'bob@example.com';
/**
 * All entries of a table run in the same test, so those of one table use different questions.
 * Otherwise one entry would change the result of another.
 */
const oil = checklistOf('oil', 'CHECKLIST', {
  level: { type: TEXT, comment: true },
  colour: { type: TEXT, comment: true },
  smell: { type: TEXT },
  age: { type: TEXT },
  hours: { type: TEXT },
  plate: { type: UPLOAD, comment: true },
  seal: { type: UPLOAD, comment: true },
});
const north = { OrganizationId: 'north' };
/**
 * In sorted order, as the confirmed entries are sorted before they are compared with this.
 */
const units = ['1', '2', 'meter'];
/**
 * What the cloud holds at the start. The assignment names Ada and Bob, and leads through the order
 * and its task to the checklist `oil` and the form `parts`. Entries called `old` show whether the
 * office's data survives an edit, or stays away once it is removed.
 */
const records: Records = {
  User: [{ Email: BOB, MainOrganizationId: 'north', Settings: { IsUserActive: true } }],
  WorkOrder: [
    {
      OrderId: 'pump',
      OrderTypeId: 'REPAIR',
      AssetList: units.map(id => ({ AssetListId: id, AssetId: id })),
      ...north,
    },
  ],
  WorkOrderTask: [{ TaskId: 'pump-0010', OrderId: 'pump', CheckListIds: ['oil'], SmartFormIds: ['parts'] }],
  WorkOrderSchedulingAssignment: [
    {
      WorkOrderSchedulingAssignmentId: 'pump-ada',
      OrderId: 'pump',
      UserId: ADA,
      AdditionalUserIds: [BOB],
      TaskIds: ['pump-0010'],
      ...north,
    },
  ],
  Asset: [{ AssetId: 'meter', Metering: { Hints: [{ HintId: 'old', Text: 'old' }] } }],
  MeasuringDefinition: [{ MeasuringDefinitionId: 'pressure', ObjectId: 'meter' }],
  CheckList: [oil.record],
  // In old records of the office, answers have no time.
  CheckListData: [ADA, BOB].map((UserId, place) => ({
    CheckListDataId: UserId,
    CheckListId: 'oil',
    TaskId: 'pump-0010',
    OrderId: 'pump',
    Answers: {
      age: { Values: [String(place)], Comment: '' },
      hours: { Values: [String(place)], Comment: '' },
    },
    ChangeControl: { UserId, TimeStamp: place + 1 },
  })),
  SmartForm: [{ SmartFormId: 'parts', Items: [{ SectionId: 'all' }] }],
  SmartFormSection: [
    {
      SectionId: 'all',
      SmartFormId: 'parts',
      QuestionIds: ['used', 'note', 'size', 'photo'].map(QuestionId => ({ QuestionId })),
    },
  ],
  SmartFormQuestion: [
    {
      QuestionId: 'used',
      SmartFormId: 'parts',
      QuestionType: 'REPEATER_FIELD',
      RepeatedQuestions: [{ RepeatedQuestionId: 'name', QuestionType: 'SHORT_TEXT' }],
    },
    { QuestionId: 'photo', SmartFormId: 'parts', QuestionType: 'UPLOAD' },
    ...['note', 'size'].map(QuestionId => ({
      QuestionId,
      SmartFormId: 'parts',
      QuestionType: 'SHORT_TEXT',
      Comment: true,
    })),
  ],
  SmartFormData: [
    {
      SmartFormDataId: 'pump~pump-0010~parts',
      SmartFormId: 'parts',
      OrderId: 'pump',
      Answers: [{ QuestionId: 'used', QuestionType: 'REPEATER_FIELD', Values: [['old']] }],
    },
  ],
  Ticket: [
    {
      TicketId: 'leak',
      ObjectId: 'pump',
      Items: [{ ItemId: 'old' }],
      Tasks: [{ TaskDescription: 'old' }],
      ...north,
    },
  ],
};

/**
 * The checklists take a picture with nested metadata, the smart form takes the flat one that
 * `upload` makes.
 */
const picture = {
  base64: 'data:image/png;base64,AAAA',
  name: 'Type plate',
  metadata: { mimetype: 'image/png', size: 3, extension: 'png' },
};

/**
 * Asks the store at each call, since a state kept from earlier would lack what was dispatched
 * since.
 */
const state = () => store.getState();

/**
 * Passes the one entry that changes and not the whole list, so entries confirmed on the other
 * device have to be kept by the merge.
 */
const confirm = (AssetListId: string, IsConfirmed = true) =>
  store.dispatch.workOrderUpdate.insertWorkOrderUpdate({
    key: 'AssetList',
    identifier: 'AssetListId',
    value: [{ AssetListId, IsConfirmed }],
  });
const replace = (type: 'Removal' | 'Installation', data: object) =>
  store.dispatch.deviceReplacement.createUpdateDeviceReplacement({ type, data });

const owner = { type: 'CHECKLIST', checklistId: 'oil', taskId: 'pump-0010' } as const;
/**
 * `changes` holds just the questions and fields that are edited. A checklist that is not loaded
 * throws, so a case cannot pass without having recorded anything.
 */
const answer = async (changes: AnswerChanges) => {
  const checklist = selectChecklist(state(), 'oil');
  if (!checklist) throw new Error('The checklist is not loaded.');
  await store.dispatch.checklistData.saveAnswers({ checklist, owner, changes });
};
/**
 * The pictures have the same content and differ in their name alone, by which `pictureOf` tells
 * them apart.
 */
const photograph = (id: string, name: string) =>
  answer({ [id]: { Values: ['IMAGE'], picture: { ...picture, name } } });
const pictureOf = (id: string) => {
  const joined = selectJoinedAnswers(state(), owner);
  return joined && findPictures(selectWosaAttachments(state()), joined)[id]?.Description;
};
/**
 * Puts the values and the comment into one text: ['3.2'] with an empty comment gives '3.2,', and
 * no values with 'Worn' give 'Worn'. So '' means neither a value nor a comment, while an empty
 * text kept as a value would give ','.
 */
const answerOf = (id: string) => {
  const { Values, Comment } = selectJoinedAnswers(state(), owner)?.answers[id] ?? {};
  return [...(Values ?? []), Comment].join();
};
async function open() {
  const [entry] = selectSmartForms(state());
  if (!entry) throw new Error('The form is not loaded.');
  return openForm(entry, state());
}
/**
 * Opens the form anew for each edit, so `change` starts from the values that this device holds
 * now. A question without an answer counts as an empty list.
 */
async function fill(question: string, change: (values: (string | string[])[]) => object) {
  const form = await open();
  form.change(question, change(form.content.answers[question]?.Values ?? []));
  await form.save();
}
const filled = (question: string) =>
  selectSmartFormData(state(), 'pump~pump-0010~parts')?.Answers?.find(
    ({ QuestionId }) => QuestionId === question,
  );
/** Adds entries to the lists of the request, and changes its damage. */
async function editTicket({
  Damage,
  ...added
}: Partial<Omit<TicketFormValues, 'Damage'>> & { Damage: Partial<TicketFormValues['Damage']> }) {
  const ticket = await store.dispatch.ticket.getTicket('leak');
  const initial = getStartValues({ ticket, user: {} });
  const { Items, Tasks, Actions } = initial;
  // The lists keep their entries and get the added ones at the end. In Damage only the given
  // fields are replaced, so an edit of the duration leaves the breakdown as the device knows it.
  const values = {
    ...initial,
    Items: [...Items, ...(added.Items ?? [])],
    Tasks: [...Tasks, ...(added.Tasks ?? [])],
    Actions: [...Actions, ...(added.Actions ?? [])],
    Damage: { ...initial.Damage, ...Damage },
  };
  await store.dispatch.ticket.updateTicket({
    ticketId: 'leak',
    initial,
    values,
    creationType: '',
    pictures: [],
    isDamageEndShown: true,
  });
}
/**
 * For a field that is an object, the cases pass a part of it, such as the name or the model alone.
 * The other part must survive.
 */
const editAsset = (Key: string, Value: unknown) =>
  store.dispatch.assetUpdate.updateAsset({
    assetId: 'meter',
    isAssetBrowser: false,
    UpdatedFields: [{ Key, Value }],
  });

/** What the first, the second and again the first record, and what both see in the end. */
const cases: Record<string, { acts: (() => Promise<unknown>)[]; read: () => unknown; result: unknown }> = {
  'confirmed units': {
    acts: [() => confirm('1'), () => confirm('2'), () => confirm('meter')],
    // Sorted, because the order in which the changes of two devices arrive is not part of the
    // promise. The other lists below are sorted for the same reason.
    read: () => [...selectConfirmedEntries(state())].sort(),
    result: units,
  },
  'the halves of an exchange': {
    acts: [
      () => replace('Removal', { AssetId: 'meter' }),
      () => replace('Installation', { AssetId: 'new' }),
      () => replace('Removal', { AssetId: 'meter', Remark: 'rusty' }),
    ],
    read: () => [
      selectReplacedDevice(state(), 'Removal')?.Remark,
      selectReplacedDevice(state(), 'Installation')?.AssetId,
    ],
    result: ['rusty', 'new'],
  },
  'a corrected answer': {
    acts: [
      () => answer({ level: { Values: ['3.9'] } }),
      () => answer({ level: { Values: ['3.2'] } }),
      () => answer({ smell: { Values: ['sweet'] } }),
    ],
    // Both devices answer `level`, and the answer of the second one is the correction. The first
    // then answers only `smell`, which must not bring its own 3.9 back.
    read: () => [answerOf('level'), answerOf('smell')],
    result: ['3.2,', 'sweet,'],
  },
  'an answer with a comment': {
    acts: [() => answer({ colour: { Values: ['red'] } }), () => answer({ colour: { Comment: 'Dark' } })],
    read: () => answerOf('colour'),
    result: 'red,Dark',
  },
  'answers in old records': {
    acts: [() => answer({ age: { Values: ['0'], Comment: 'x' } }), () => answer({ hours: { Values: [''] } })],
    // Ada's old record says '0' and Bob's, with the later time stamp, says '1'. Ada now enters
    // '0', which her own record holds already, and this must still count as a new answer. The
    // emptied `hours` must not fall back to either old record.
    read: () => [answerOf('age'), answerOf('hours')],
    result: ['0,x', ''],
  },
  'a picture with a comment': {
    acts: [
      () => answer({ plate: { Values: ['IMAGE'], picture } }),
      () => answer({ plate: { Comment: 'Hard to read' } }),
    ],
    // The comment comes from the other device than the picture, and must not replace the answer
    // that carries it.
    read: () => [answerOf('plate'), pictureOf('plate')],
    result: ['IMAGE,Hard to read', 'Type plate'],
  },
  'rows of a repeated group': {
    acts: [
      () => fill('used', () => ({ Values: [['hose']] })),
      () => fill('used', held => ({ Values: [...held, ['seal']] })),
      () => fill('used', held => ({ Values: [...held, ['clamp']] })),
    ],
    // The first step replaces the office's row `old`, the others add to what their device holds. A
    // second device that is offline still holds `old` when it adds `seal`, yet the row must not
    // return.
    read: () => filled('used')?.Values?.flat().sort(),
    result: ['clamp', 'hose', 'seal'],
  },
  'a corrected answer of a smart form': {
    acts: [
      () => fill('size', () => ({ Values: ['3.9'], Comment: 'About' })),
      () => fill('size', () => ({ Values: ['3.2'] })),
      () => fill('size', () => ({ Comment: 'Exactly' })),
    ],
    // Values and comment are merged apart: the 3.2 of the second device stays, although the first
    // one changes the comment after it.
    read: () => [filled('size')?.Values, filled('size')?.Comment],
    result: [['3.2'], 'Exactly'],
  },
  'a picture in a smart form': {
    acts: ['First', 'Second', 'Third'].map(name => () => fill('photo', () => ({ picture: upload(name) }))),
    read: async () => (await open()).content.pictures.photo?.name,
    result: 'Third',
  },
  'an answer of a smart form with a comment': {
    acts: [
      () => fill('note', () => ({ Values: ['Loud'] })),
      () => fill('note', () => ({ Comment: 'At night' })),
    ],
    read: () => [filled('note')?.Values, filled('note')?.Comment],
    result: [['Loud'], 'At night'],
  },
  'the lists and the damage of a request': {
    acts: [
      () =>
        editTicket({
          Items: [{ ItemId: 'a' }],
          Tasks: [{ TaskDescription: 'a' }],
          Actions: [{ ActionDescription: 'a' }],
          Damage: { HasBreakDown: true },
        }),
      () =>
        editTicket({
          Items: [{ ItemId: 'b' }],
          Tasks: [{ TaskDescription: 'b' }],
          Actions: [{ ActionDescription: 'b' }],
          Damage: { BreakdownDuration: '5' },
        }),
    ],
    // The form and the record differ: HasBreakDown is stored as HasBreakdown, and the text '5' as
    // the number 5. The request had no actions at the start, so no `old` is expected among them.
    read: async () => {
      const { Items, Tasks, Actions, DamageDetails } = (await store.dispatch.ticket.getTicket('leak')) ?? {};
      return {
        Items: Items?.map(({ ItemId }) => ItemId).sort(),
        Tasks: Tasks?.map(({ TaskDescription }) => TaskDescription).sort(),
        Actions: Actions?.map(({ ActionDescription }) => ActionDescription).sort(),
        damage: [DamageDetails?.HasBreakdown, DamageDetails?.BreakdownDuration],
      };
    },
    result: {
      Items: ['a', 'b', 'old'],
      Tasks: ['a', 'b', 'old'],
      Actions: ['a', 'b'],
      damage: [true, 5],
    },
  },
  'notes about a meter': {
    acts: [
      () => addNote({ Text: 'dog' }),
      () => removeNote({ HintId: 'old', assetId: 'meter' }),
      () => addNote({ Text: 'key' }),
    ],
    // The second device removes `old`, and the note that the first one adds afterwards must not
    // restore it.
    read: () =>
      selectDeviceNotes(state())
        .map(({ Text }) => Text)
        .sort(),
    result: ['dog', 'key'],
  },
  'fields of an asset': {
    acts: [
      () => editAsset('Location', 'Attic'),
      () => editAsset('ManufacturerDetails', { Name: 'Norrflow' }),
      () => editAsset('ManufacturerDetails', { Model: 'CP' }),
    ],
    read: () => {
      // Without manufacturer's details the names are undefined, so the comparison fails with a
      // readable difference instead of a TypeError.
      const { Location, ManufacturerDetails: { Name, Model } = {} } = selectChangedAsset(state(), 'meter');
      return [Location, Name, Model];
    },
    result: ['Attic', 'Norrflow', 'CP'],
  },
};

/**
 * All expected results in one object, so a single comparison shows every case that went wrong.
 */
const results = Object.fromEntries(Object.entries(cases).map(([name, { result }]) => [name, result]));

// Two of the tests replace the clock, which would otherwise stay replaced for the tests after
// them.
afterEach(() => void vi.useRealTimers());

interface Situation {
  /** The second device belongs to a colleague, or is another one of Ada's. */
  second: string;
  when: string;
  /**
   * The devices that record without a connection: 0 is the first, 1 the second.
   */
  offline: number[];
  /**
   * By how many milliseconds the clock of the second device is slow.
   */
  delay?: number;
  /** The office gives the order to the colleague after Ada's first changes. */
  isGiven?: boolean;
}

const situations: Situation[] = [BOB, ADA].flatMap(second => [
  { second, when: 'online', offline: [] },
  { second, when: 'online, with a clock that is an hour slow', offline: [], delay: 3_600_000 },
  { second, when: 'the first device offline', offline: [0] },
  { second, when: 'the second device offline', offline: [1] },
  { second, when: 'both offline', offline: [0, 1] },
]);
const when = 'the first device offline while the office gives the order to Bob';
// Only with Bob as the second user, since he is the one who gets the order. This makes eleven
// situations, with the two times five above.
situations.push({ second: BOB, when, offline: [0], isGiven: true });

test.each(situations)(
  'keeps all that Ada and $second record, $when',
  async ({ second, offline, delay = 0, isGiven }) => {
    const { cloud, on, stop } = await startTwoDevices(second, records, [oil.file]);
    // Only Date is replaced, so real timeouts still end while the test sets the time of day.
    vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true });
    const start = Date.now();
    for (const [turn, device] of ([0, 1, 0] as const).entries()) {
      // A minute passes between the turns. With a clock that is an hour slow, the second device
      // records at 60,000 − 3,600,000 ms, 59 minutes before the start. Its correction then looks
      // older than the answer it corrects, and must still win.
      vi.setSystemTime(start + turn * 60_000 - device * delay);
      const app = await on(device);
      if (offline.includes(device)) app.device.goOffline();
      // Offline this is expected to fail, and the device records regardless. Online it fetches
      // what the other one has sent before the steps begin.
      await app.sync().catch(() => undefined);
      // One after the other, as a user would do it. Cases with two steps have none for the third
      // turn.
      for (const { acts } of Object.values(cases)) await acts[turn]?.();
      await app.sync().catch(() => undefined);
      const held = cloud.records.get('WorkOrderSchedulingAssignment', 'pump-ada');
      // Starts from the record in the cloud, so all but the two user fields stays as it is. Ada's
      // device is offline and still has changes to send when the order is no longer hers.
      const given = { ...held, UserId: BOB, AdditionalUserIds: [] };
      if (isGiven) cloud.records.put('WorkOrderSchedulingAssignment', given);
    }
    // Two rounds, because the first device syncs before the second one has sent its changes, and
    // gets them in the second round.
    for (const device of [0, 1, 0, 1] as const) {
      const app = await on(device);
      app.device.goOnline();
      await app.sync();
    }
    // Ada no longer has the order once it is given away, so only Bob's device is asked. It must
    // show her changes too.
    for (const device of isGiven ? ([1] as const) : ([0, 1] as const)) {
      await on(device);
      const shown = Object.entries(cases).map(async ([name, { read }]) => [name, await read()]);
      expect(Object.fromEntries(await Promise.all(shown))).toEqual(results);
    }
    await stop();
  },
);

const measure = (pressure: string) =>
  store.dispatch.measuringDocuments.addMeasuringDocuments({ assetId: 'meter', form: { pressure } });

/** What both record about the same thing. An empty text clears it. */
const cleared: Record<string, { write: (value: string) => Promise<unknown>; read: () => unknown }> = {
  'a reading': { write: measure, read: () => selectReadings(state()).pressure?.CapturedValue },
  'an answer': {
    // The value serves as answer and comment, so both have to be cleared.
    write: value => answer({ level: { Values: [value], Comment: value } }),
    read: () => answerOf('level'),
  },
  'an answer of a smart form': {
    write: value => fill('note', () => ({ Values: value ? [value] : [], Comment: value })),
    // A missing comment becomes an empty text here, so a cleared answer reads as ''.
    read: () => [...(filled('note')?.Values ?? []), filled('note')?.Comment].join(''),
  },
  'a field of an asset': {
    write: value => editAsset('Location', value),
    read: () => selectChangedAsset(state(), 'meter').Location,
  },
  'a remark about a removed meter': {
    write: Remark => replace('Removal', { AssetId: 'meter', Remark }),
    read: () => selectReplacedDevice(state(), 'Removal')?.Remark,
  },
};

test.each([BOB, ADA])('what Ada and %s have both recorded can be cleared by one of them', async second => {
  const { on, stop } = await startTwoDevices(second, records, [oil.file]);
  for (const device of [0, 1] as const) {
    const app = await on(device);
    // Both go offline before they write, so '1' and '2' are recorded without either device knowing
    // of the other value.
    app.device.goOffline();
    for (const { write } of Object.values(cleared)) await write(String(device + 1));
  }
  // The first device sends, the second sends and fetches, and the first fetches what the second
  // has sent. It is then also the current device, on which the values are cleared below.
  for (const device of [0, 1, 0] as const) {
    const app = await on(device);
    app.device.goOnline();
    await app.sync();
  }
  // The first device clears not only its own '1' but also the '2' it has received. If just its own
  // were removed, the other value would reappear.
  for (const { write } of Object.values(cleared)) await write('');
  // One round is enough: the first device sends the cleared values, then the second fetches them.
  for (const device of [0, 1] as const) {
    const app = await on(device);
    await app.sync();
    // A value that is gone and one that is an empty text are both accepted as cleared.
    for (const [name, { read }] of Object.entries(cleared)) expect(read() || '', name).toBe('');
  }
  await stop();
});

/**
 * `cases` uses this further up. That works because its steps run only in the tests, when the whole
 * module has been evaluated.
 */
const upload = (name: string) => ({ base64: 'AAAA', name, extension: 'png', mimetype: 'image/png', size: 3 });
/**
 * Edits the first note on the device, which at the start is the office's only one. Without a note
 * it does nothing, and the final comparison fails.
 */
const renameNote = async (Text: string) => {
  const [note] = selectDeviceNotes(state());
  if (note) await editNote({ ...note, Text });
};

/**
 * What Ada records for both to see, what then the second device, the first and again the second record offline, and what the
 * second adds after both have synced.
 */
const corrections: Record<
  string,
  { acts: ((() => Promise<unknown>) | undefined)[]; read: () => unknown; result: unknown }
> = {
  'a deleted comment on a question that the other one answers': {
    acts: [
      () => answer({ level: { Comment: 'Low' } }),
      () => answer({ level: { Values: ['3.2'] } }),
      () => answer({ level: { Comment: '' } }),
    ],
    // Deleting the comment concerns the comment alone. The answer, which the first device has not
    // seen, remains.
    read: () => answerOf('level'),
    result: '3.2,',
  },
  'a removed picture on which the other one comments': {
    acts: [
      () => photograph('seal', 'Seal'),
      () => answer({ seal: { Comment: 'Worn' } }),
      () => answer({ seal: { Values: [], picture: null } }),
    ],
    // The picture and its value go, but the comment of the other device stays, so the text is
    // 'Worn' without a comma.
    read: () => [answerOf('seal'), pictureOf('seal')],
    result: ['Worn', undefined],
  },
  'two pictures, and a comment by whoever has taken the older one': {
    acts: [
      undefined,
      () => photograph('plate', 'First'),
      () => photograph('plate', 'Second'),
      undefined,
      () => answer({ plate: { Comment: 'Rusty' } }),
    ],
    // The second device took 'First' a minute before the first one took 'Second'. When it comments
    // after the sync, its own older picture must not come back with the comment.
    read: () => [answerOf('plate'), pictureOf('plate')],
    result: ['IMAGE,Rusty', 'Second'],
  },
  'a corrected answer of a smart form that the other one clears unseen': {
    acts: [
      () => fill('note', () => ({ Values: ['Loud'] })),
      () => fill('note', () => ({ Values: ['Louder'] })),
      () => fill('note', () => ({ Values: [] })),
    ],
    // The clearing is later than 'Louder', but was made by a device that knew only 'Loud'. It
    // removes what its user saw and not the unseen correction, although that is older.
    read: () => filled('note')?.Values,
    result: ['Louder'],
  },
  'a new picture in a smart form, of which the other one removes the old one': {
    acts: [
      () => fill('photo', () => ({ picture: upload('First') })),
      () => fill('photo', () => ({ picture: upload('Second') })),
      () => fill('photo', () => ({ picture: null })),
    ],
    // Removing follows the same rule: it concerns 'First', which the device showed, and not
    // 'Second'.
    read: async () => (await open()).content.pictures.photo?.name,
    result: 'Second',
  },
  'a corrected reading that the other one clears unseen': {
    acts: [() => measure('1'), () => measure('2'), () => measure('')],
    // The reading '1' was on the screen when it was cleared, so the unseen '2' stays.
    read: () => selectReadings(state()).pressure?.CapturedValue,
    result: '2',
  },
  'a field of an asset': {
    acts: [undefined, () => editAsset('Location', 'Attic'), () => editAsset('Location', 'Cellar')],
    // Two new texts contradict each other here, so the later one wins, whichever device syncs
    // first.
    read: () => selectChangedAsset(state(), 'meter').Location,
    result: 'Cellar',
  },
  "the manufacturer's details": {
    acts: [
      undefined,
      () => editAsset('ManufacturerDetails', { Name: 'Nordflow' }),
      () => editAsset('ManufacturerDetails', { Name: 'Norrflow' }),
      () => editAsset('ManufacturerDetails', { Model: 'CP' }),
    ],
    // The second device still holds its own 'Nordflow' when it enters the model last. Only the
    // model counts as its change, so the later name from the first device stays.
    read: () => {
      const { Name, Model } = selectChangedAsset(state(), 'meter').ManufacturerDetails ?? {};
      return [Name, Model];
    },
    result: ['Norrflow', 'CP'],
  },
  'a note about a meter': {
    acts: [undefined, () => renameNote('cat'), () => renameNote('dog')],
    // One entry is expected: two edits of the same note must not turn into two notes.
    read: () => selectDeviceNotes(state()).map(({ Text }) => Text),
    result: ['dog'],
  },
};

test.each(
  [BOB, ADA].flatMap(second => [
    { second, order: [0, 1] as const },
    { second, order: [1, 0] as const },
  ]),
)(
  'ends with what Ada and $second have corrected last, if the devices sync in the order $order',
  async ({ second, order }) => {
    const { on, stop } = await startTwoDevices(second, records, [oil.file]);
    vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true });
    const start = Date.now();
    for (const [turn, device] of ([0, 1, 0, 1] as const).entries()) {
      vi.setSystemTime(start + turn * 60_000);
      const app = await on(device);
      // The second device fetches the first records before it goes offline, so both start their
      // contradicting edits from the same state. The turns after that are recorded unseen, a
      // minute apart.
      if (turn === 1) await app.sync();
      if (turn) app.device.goOffline();
      await store.dispatch.assets.getAssetById('meter');
      for (const { acts } of Object.values(corrections)) await acts[turn]?.();
      if (!turn) await app.sync();
    }
    const syncAll = async () => {
      // The order is run through twice, since the device that syncs first cannot yet get what the
      // other one still has to send.
      for (const device of [...order, ...order]) {
        const app = await on(device);
        app.device.goOnline();
        await app.sync();
      }
    };
    await syncAll();
    // `syncAll` ends on the last device of `order`, which can be the first one. The fifth step
    // belongs to the second device.
    await on(1);
    for (const { acts } of Object.values(corrections)) await acts[4]?.();
    // Spreads the fifth step, and shows that the result holds when the devices sync again.
    await syncAll();
    for (const device of order) {
      await on(device);
      await store.dispatch.assets.getAssetById('meter');
      for (const [name, { read, result }] of Object.entries(corrections))
        expect(await read(), name).toEqual(result);
    }
    await stop();
  },
);
