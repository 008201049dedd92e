/*
 * Runs the smart form model and open forms against a simulated cloud, and compares what the cloud
 * and the store hold afterwards. Each test calls `start`, which gives it a fresh app with one
 * order, then changes a form through `change` and writes it with `save` or `submit`. Edits by a
 * colleague are put straight into the cloud's records and reach the app with the next `sync`.
 * Reading through `stored` syncs first, so the order of opening, putting and syncing decides which
 * side knows what.
 */
import { expect, onTestFinished, test } from 'vitest';
import { store } from '~/core/store';
import { SMARTFORM_TYPES } from '~/schema';
import type { Records } from '~host/cloud';
import { startWithOrder } from '~tests/order';
import { selectSmartFormStatus, selectSmartForms, selectUnfinishedSmartForms } from './smartForm';
import { openForm } from './writeForm';

const { WORK_PERMIT } = SMARTFORM_TYPES;
const title = [{ Language: 'EN', Text: 'Question' }];

/**
 * `state.1` is the only required question, so answering it alone makes CHECK done. `photo` depends
 * on it and is hidden while the answer is `off`. PERMIT has no questions at all and serves only as
 * a gate.
 */
const records: Records = {
  Asset: [{ AssetId: 'MOTOR', SmartFormIds: ['CHECK'] }],
  SmartForm: [
    { SmartFormId: 'CHECK', Title: 'Check', Items: [{ SectionId: 'ONE' }] },
    { SmartFormId: 'PERMIT', Title: 'Permit', Items: [] },
  ],
  SmartFormSection: [
    {
      SectionId: 'ONE',
      SmartFormId: 'CHECK',
      QuestionIds: ['state.1', 'note', 'photo', 'sign'].map(QuestionId => ({ QuestionId })),
    },
  ],
  SmartFormQuestion: [
    {
      QuestionId: 'state.1',
      QuestionType: 'SINGLE_CHOICE',
      AnswerOptions: [{ AnswerId: 'on' }, { AnswerId: 'off' }],
      Required: true,
      Title: title,
    },
    { QuestionId: 'note', QuestionType: 'SHORT_TEXT' },
    {
      QuestionId: 'photo',
      QuestionType: 'UPLOAD',
      Conditions: [
        {
          Action: '1',
          ParametersMatchType: 'All',
          Parameters: [{ QuestionId: 'state.1', Value: 'off', CompareValue: '1' }],
        },
      ],
    },
    { QuestionId: 'sign', QuestionType: 'SIGNATURE' },
  ].map(question => ({ ...question, SmartFormId: 'CHECK' })),
};

async function start() {
  const app = await startWithOrder(records);
  onTestFinished(() => app.stop());
  const { cloud } = app.device;
  // Spreads the new fields over the existing record, because `put` gets a whole record and the
  // rest of the task or order must stay.
  const put = (pool: 'WorkOrderTask' | 'WorkOrder', id: string, fields: object) =>
    cloud.records.put(pool, { ...cloud.records.get(pool, id), ...fields });
  // GONE has no SmartForm record, so loading must drop it from the entries and from the required
  // ids. CHECK stands in two lists of this task but may give only one entry.
  put('WorkOrderTask', 'pump-0010', {
    SmartFormIds: ['CHECK'],
    RequiredSmartFormIds: ['CHECK', 'GONE'],
    WorkPermitSmartFormIds: ['PERMIT', 'GONE'],
  });
  put('WorkOrderTask', 'pump-0020', { SmartFormIds: ['CHECK'] });
  put('WorkOrder', 'pump', { AssetId: 'MOTOR' });
  await app.sync();

  // Deleted records stay in the cloud's list with a mark, so they are filtered out here.
  const stored = async <Pool extends 'SmartFormData' | 'Attachment'>(pool: Pool) => {
    await app.sync();
    return cloud.records.list(pool).filter(({ ChangeControl }) => !ChangeControl?.Deleted);
  };
  return {
    ...app,
    stored,
    // The index counts the entries in their order: 0 and 1 are the two tasks, 2 is the motor. The
    // store is read at the time of the call, so opening again shows what was saved or synced
    // since.
    open: (index = 0) => openForm(selectSmartForms(store.getState())[index] ?? never(), store.getState()),
  };
}
const never = () => {
  throw new Error('There is no such form.');
};

const picture = { base64: 'AAAA', name: 'photo', extension: 'png', mimetype: 'image/png', size: 3 };

test('an order has an entry for each task and asset with a form that is defined', async () => {
  const { open } = await start();
  const state = store.getState();
  expect(selectSmartForms(state).map(({ SmartFormDataId }) => SmartFormDataId)).toEqual([
    'pump~pump-0010~CHECK',
    'pump~pump-0020~CHECK',
    'pump~MOTOR~CHECK',
  ]);
  expect(state.smartForm.requiredIds).toEqual(['CHECK']);
  // PERMIT has no record with answers, so its status is OPEN and it counts as unfinished.
  expect(selectUnfinishedSmartForms(state, WORK_PERMIT)).toHaveLength(1);

  const form = await open(2);
  form.change('state.1', { Values: ['on'] });
  await form.save();
  const statusOf = (id: string) => selectSmartFormStatus(store.getState(), id);
  const ofMotor = selectSmartForms(store.getState(), 'MOTOR').map(({ SmartFormDataId }) => SmartFormDataId);
  // Saving gives DONE, since the required question is answered. Only submitting would give
  // COMPLETED.
  expect(ofMotor.map(statusOf)).toEqual(['DONE']);
  expect(statusOf('pump~pump-0010~CHECK')).toBe('OPEN');
});

test('hurried changes are stored with the last answers, and each picture once', async () => {
  const { open, stored } = await start();
  const form = await open();
  form.change('photo', { picture });
  form.change('sign', { picture });
  // None of these saves is awaited before the next change, so they overlap. The last one has to
  // win without writing a second record.
  const saves = [form.save()];
  for (const text of ['L', 'Lo', 'Loose']) {
    form.change('note', { Values: [text] });
    saves.push(form.save());
  }
  await Promise.all(saves);
  // `toMatchObject` also compares the lengths of arrays, so this proves that there is exactly one
  // record with four answers.
  expect(await stored('SmartFormData')).toMatchObject([
    {
      SmartFormDataId: 'pump~pump-0010~CHECK',
      TaskId: 'pump-0010',
      Status: 'IN_PROGRESS',
      Answers: [
        { QuestionId: 'state.1', Values: [], Validity: null },
        { QuestionId: 'note', Values: ['Loose'] },
        { QuestionId: 'photo', Values: ['IMAGE'] },
        { QuestionId: 'sign', Values: ['IMAGE'] },
      ],
    },
  ]);
  expect(await stored('Attachment')).toHaveLength(2);

  // A picture goes when it is removed, and comes back with the question that was hidden for a while.
  const pictures = async (...change: Parameters<typeof form.change>) => {
    form.change(...change);
    await form.save();
    return (await stored('Attachment')).map(attachment => attachment.CheckListDataAnswerId).sort();
  };
  // `off` hides `photo`, and its attachment goes with it. The open form still holds the picture,
  // so `on` can store it again.
  expect(await pictures('state.1', { Values: ['off'] })).toEqual(['sign']);
  expect(await pictures('state.1', { Values: ['on'] })).toEqual(['photo', 'sign']);
  expect(await pictures('sign', { picture: null })).toEqual(['photo']);
  const { content } = await open();
  expect(content.pictures).toMatchObject({ photo: { base64: 'data:image/png;base64,AAAA', name: 'photo' } });
  expect(content.answers.note?.Values).toEqual(['Loose']);
});

test("a colleague's newer answers stay, and so do tickets", async () => {
  const { open, device, sync, stored } = await start();
  const first = await open();
  first.change('state.1', { Values: ['on'] });
  first.change('note', { Values: ['old'] });
  await first.save();
  const [record = {}] = await stored('SmartFormData');
  // Must be opened before the colleague's record arrives: this form still has the old note when it
  // is submitted.
  const opened = await open();
  device.cloud.records.put('SmartFormData', {
    ...record,
    Answers: record.Answers?.map(answer =>
      answer.QuestionId === 'note' ? { ...answer, Values: ['new'] } : answer,
    ),
    Tickets: [{ QuestionId: 'note', TicketId: 'T1' }],
    ChangeControl: { ...record.ChangeControl, TimeStamp: Date.now() + 1000, UserId: 'bo@example.com' },
  });
  await sync();
  opened.change('state.1', { Values: ['off'] });
  await opened.submit();
  // Only `state.1` was changed in this form, so the note is taken from the colleague. `photo` is
  // missing because `off` hides it, which leaves three answers.
  expect(await stored('SmartFormData')).toMatchObject([
    {
      Status: 'COMPLETED',
      Answers: [{ Values: ['off'] }, { Values: ['new'] }, { QuestionId: 'sign' }],
      Tickets: [{ TicketId: 'T1' }],
    },
  ]);
  expect((await open()).isSubmitted).toBe(true);
});

test('a word that is typed and deleted again leaves what a colleague has answered meanwhile', async () => {
  const { open, device, sync, stored } = await start();
  const opened = await open();
  device.cloud.records.put('SmartFormData', {
    SmartFormDataId: opened.id,
    OrderId: 'pump',
    Answers: [{ QuestionId: 'note', Values: ['Loud'], Comment: 'At night' }],
  });
  await sync();
  const note = async (form: typeof opened, ...texts: string[]) => {
    for (const text of texts) {
      // An empty text becomes an empty list, as for a question without an answer.
      form.change('note', { Values: text ? [text] : [], Comment: text });
      await form.save();
    }
    const [record] = await stored('SmartFormData');
    const { Values, Comment } = record?.Answers?.find(({ QuestionId }) => QuestionId === 'note') ?? {};
    return [Values, Comment];
  };
  // The note was empty when this form was opened and is empty again at the end, so nothing of the
  // user's is left to store over the colleague's answer.
  expect(await note(opened, 'H', 'Hi', 'H', '')).toEqual([['Loud'], 'At night']);
  // What was on the screen can be cleared.
  expect(await note(await open(), 'Lou', '')).toEqual([[], '']);
});

test('an answer in an old record can be corrected, even if its writer had a fast clock', async () => {
  const { open, device, sync, stored } = await start();
  // The answer has no time of its own, and the record's time is an hour ahead of this device. The
  // correction must still win.
  device.cloud.records.put('SmartFormData', {
    SmartFormDataId: 'pump~pump-0010~CHECK',
    OrderId: 'pump',
    Answers: [{ QuestionId: 'note', Values: ['old'] }],
    ChangeControl: { TimeStamp: Date.now() + 3_600_000, UserId: 'bo@example.com' },
  });
  await sync();
  const form = await open();
  form.change('note', { Values: ['new'] });
  await form.save();
  const [record] = await stored('SmartFormData');
  expect(record?.Answers?.find(({ QuestionId }) => QuestionId === 'note')?.Values).toEqual(['new']);
});

test('a failed write is told, and the next one stores everything', async () => {
  const { open, device, reports, stored } = await start();
  const form = await open();
  form.change('state.1', { Values: ['on'] });
  device.broken.add('insertOrUpdateBusinessObject');
  await expect(form.submit()).rejects.toThrow();
  device.broken.clear();
  expect(reports.at(-1)?.kind).toBe('error');
  // The failed write must not leave a record in the store, or the form would look submitted.
  expect(selectSmartFormStatus(store.getState(), 'pump~pump-0010~CHECK')).toBe('OPEN');
  // Nothing is changed in between, so the form itself must have kept the answer.
  await form.submit();
  expect(await stored('SmartFormData')).toMatchObject([{ Status: 'COMPLETED' }]);
});

test('a reload keeps what is loaded if a read fails', async () => {
  const { device } = await start();
  // Breaks the reads only after `start` has loaded the forms. The load then rejects before it
  // replaces the state, so PERMIT is still there.
  device.broken.add('queryBusinessObjects');
  await expect(store.dispatch.smartForm.getOrderSmartForm()).rejects.toThrow();
  expect(selectUnfinishedSmartForms(store.getState(), WORK_PERMIT)).toHaveLength(1);
});
