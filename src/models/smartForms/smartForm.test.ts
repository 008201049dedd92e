import { expect, onTestFinished, test } from 'vitest';
import { store } from '~/core/store';
import { SMARTFORM_TYPES } from '~/schema';
import type { Records } from '~host/cloud';
import { startWithOrder } from '~tests/order';
import { changeAnswer } from './evaluate';
import {
  countSmartForms,
  selectSmartFormStatus,
  selectSmartForms,
  selectUnfinishedSmartForms,
} from './smartForm';
import { type FormPicture, openForm } from './writeForm';

const { WORK_PERMIT } = SMARTFORM_TYPES;
const title = [{ Language: 'EN', Text: 'Question' }];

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
    { QuestionId: 'state.1', QuestionType: 'SINGLE_CHOICE', Required: true, Title: title },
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
  const put = (pool: 'WorkOrderTask' | 'WorkOrder', id: string, fields: object) =>
    cloud.records.put(pool, { ...cloud.records.get(pool, id), ...fields });
  put('WorkOrderTask', 'pump-0010', {
    SmartFormIds: ['CHECK'],
    RequiredSmartFormIds: ['CHECK', 'GONE'],
    WorkPermitSmartFormIds: ['PERMIT', 'GONE'],
  });
  put('WorkOrderTask', 'pump-0020', { SmartFormIds: ['CHECK'] });
  put('WorkOrder', 'pump', { AssetId: 'MOTOR' });
  await app.sync();

  const stored = async <Pool extends 'SmartFormData' | 'Attachment'>(pool: Pool) => {
    await app.sync();
    return cloud.records.list(pool).filter(({ ChangeControl }) => !ChangeControl?.Deleted);
  };
  return {
    ...app,
    stored,
    open: (index = 0) => openForm(selectSmartForms(store.getState())[index] ?? never(), store.getState()),
  };
}
const never = () => {
  throw new Error('There is no such form.');
};

const picture: FormPicture = {
  base64: 'AAAA',
  name: 'photo',
  extension: 'png',
  mimetype: 'image/png',
  size: 3,
};

test('an order has an entry for each task and asset with a form that is defined', async () => {
  const { open } = await start();
  const state = store.getState();
  expect(selectSmartForms(state).map(({ SmartFormDataId }) => SmartFormDataId)).toEqual([
    'pump~pump-0010~CHECK',
    'pump~pump-0020~CHECK',
    'pump~MOTOR~CHECK',
  ]);
  expect(state.smartForm.requiredIds).toEqual(['CHECK']);
  expect(selectUnfinishedSmartForms(state, WORK_PERMIT)).toHaveLength(1);

  const { writer } = await open(2);
  writer.change({ 'state.1': { Values: ['on'] } }, {}, ['state.1']);
  await writer.save();
  expect(countSmartForms(store.getState(), 'MOTOR')).toEqual({ total: 1, done: 1 });
  expect(selectSmartFormStatus(store.getState(), 'pump~pump-0010~CHECK')).toBe('OPEN');
});

test('hurried changes are stored with the last answers, and each picture once', async () => {
  const { open, stored } = await start();
  const { form, writer } = await open();
  let answers = changeAnswer(form, {}, 'photo', { Values: ['IMAGE'] });
  answers = changeAnswer(form, answers, 'sign', { Values: ['IMAGE'] });
  let pictures = { photo: picture, sign: picture };
  writer.change(answers, pictures, ['photo', 'sign']);
  const saves = [writer.save()];
  for (const text of ['L', 'Lo', 'Loose']) {
    answers = changeAnswer(form, answers, 'note', { Values: [text] });
    writer.change(answers, pictures, ['note']);
    saves.push(writer.save());
  }
  await Promise.all(saves);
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
  const photos = async () => {
    await writer.save();
    return (await stored('Attachment')).map(({ CheckListDataAnswerId }) => CheckListDataAnswerId);
  };
  const choose = (value: string) => {
    answers = changeAnswer(form, answers, 'state.1', { Values: [value] });
    writer.change(answers, pictures, ['state.1']);
  };
  choose('off');
  expect(await photos()).toEqual(['sign']);
  choose('on');
  expect((await photos()).sort()).toEqual(['photo', 'sign']);
  answers = changeAnswer(form, answers, 'sign', { Values: [] });
  pictures = { photo: picture, sign: undefined as never };
  writer.change(answers, pictures, ['sign']);
  expect(await photos()).toEqual(['photo']);
  expect(Object.keys((await open()).pictures)).toEqual(['photo']);
});

test("a colleague's newer answers stay, and so do tickets", async () => {
  const { open, device, sync, stored } = await start();
  const first = await open();
  first.writer.change({ 'state.1': { Values: ['on'] }, note: { Values: ['old'] } }, {}, ['state.1', 'note']);
  await first.writer.save();
  const [record = {}] = await stored('SmartFormData');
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
  const answers = changeAnswer(opened.form, opened.answers, 'state.1', { Values: ['off'] });
  opened.writer.change(answers, {}, ['state.1']);
  await opened.writer.submit();
  expect(await stored('SmartFormData')).toMatchObject([
    {
      Status: 'COMPLETED',
      Answers: [{ Values: ['off'] }, { Values: ['new'] }, { QuestionId: 'sign' }],
      Tickets: [{ TicketId: 'T1' }],
    },
  ]);
  expect((await open()).isSubmitted).toBe(true);
});

test('a failed write is told, and the next one stores everything', async () => {
  const { open, device, reports, stored } = await start();
  const { writer } = await open();
  writer.change({ 'state.1': { Values: ['on'] } }, {}, ['state.1']);
  device.broken.add('insertOrUpdateBusinessObject');
  await expect(writer.submit()).rejects.toThrow();
  device.broken.clear();
  expect(reports.at(-1)?.kind).toBe('error');
  expect(selectSmartFormStatus(store.getState(), 'pump~pump-0010~CHECK')).toBe('OPEN');
  await writer.submit();
  expect(await stored('SmartFormData')).toMatchObject([{ Status: 'COMPLETED' }]);
});

test('a reload keeps what is loaded if a read fails', async () => {
  const { device } = await start();
  device.broken.add('queryBusinessObjects');
  await expect(store.dispatch.smartForm.getOrderSmartForm()).rejects.toThrow();
  expect(selectUnfinishedSmartForms(store.getState(), WORK_PERMIT)).toHaveLength(1);
});
