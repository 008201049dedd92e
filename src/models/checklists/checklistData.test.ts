import { afterEach, expect, it } from 'vitest';
import { mapValues } from '~/core/helpers/lists';
import { selectWosaAttachments } from '~/models/attachments/attachments';
import { CheckListStatus, ChecklistTypes } from '~/schema';
import { checklistOf, toChecklistFile } from '~tests/checklist';
import { startWithOrder } from '~tests/order';
import { selectChecklist } from './checklist';
import {
  selectCompletionChecklistIds,
  selectJoinedAnswers,
  selectUnfinishedWorkOrderTaskPermitIds,
} from './checklistData';
import { type ChecklistOwner, findPictures } from './joinAnswers';
import { selectChecklists } from './listed';
import { selectProductForms, writeProductForms } from './productForms';
import type { AnswerChanges } from './storeAnswers';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const { TEXT, SIGNATURE, UPLOAD } = ChecklistTypes;

const oil = checklistOf('oil', 'CHECKLIST', {
  level: { type: TEXT, required: true },
  colour: { type: TEXT, comment: true },
  plate: { type: UPLOAD },
  sign: { type: SIGNATURE },
});
const heat = checklistOf('heat', 'WORK_PERMIT', { who: { type: TEXT } });

const task = (counter: string, more: object) => ({
  TaskId: `pump-${counter}`,
  OrderId: 'pump',
  TaskCounter: counter,
  ...more,
});

async function start() {
  app = await startWithOrder(
    {
      CheckList: [oil.record, heat.record, { CheckListId: 'broken', CheckListType: 'CHECKLIST' }],
      WorkOrderTask: [
        task('0010', { CheckListIds: ['oil', 'broken'], WorkPermitCheckListIds: ['heat', 'unknown'] }),
        task('0020', { CheckListIds: ['oil'], WorkPermitCheckListIds: ['heat'] }),
      ],
    },
    [oil.file, heat.file, toChecklistFile('broken', '{')],
  );
  await app.store.dispatch.checklist.getChecklistBlobs();
  await app.store.dispatch.orders.loadOpen();
}

const first: ChecklistOwner = { type: 'CHECKLIST', checklistId: 'oil', taskId: 'pump-0010' };
const second = { ...first, taskId: 'pump-0020' };

const picture = (content: string) => ({
  base64: `data:image/png;base64,${btoa(content)}`,
  name: content,
  metadata: { mimetype: 'image/png', size: 0, extension: 'png' },
});
const add = (content: string) => ({ Values: ['IMAGE'], picture: picture(content) });

async function save(changes: AnswerChanges, owner = first) {
  const checklist = selectChecklist(app.store.getState(), owner.checklistId);
  if (!checklist) throw new Error('The checklist is not loaded.');
  await app.store.dispatch.checklistData.saveAnswers({ checklist, owner, changes });
}
const recordOf = (owner = first) => selectJoinedAnswers(app.store.getState(), owner)?.own;
const pictures = () => selectWosaAttachments(app.store.getState()).map(({ Description }) => Description);

it('keeps the answers of each task apart, with their pictures', async () => {
  await start();
  await Promise.all([save({ level: { Values: ['low'] }, sign: add('Ada') }), save({ plate: add('plate') })]);
  await save({ level: { Values: ['full'] } }, second);
  expect(recordOf()).toMatchObject({
    TaskId: 'pump-0010',
    Status: CheckListStatus.COMPLETED,
    Answers: { level: { Values: ['low'] }, sign: { Values: ['IMAGE'] }, plate: { Values: ['IMAGE'] } },
  });
  expect(recordOf(second)?.Answers).toMatchObject({ level: { Values: ['full'], Comment: '', Validity: 2 } });

  // An untouched picture stays, a new one replaces the old one, and a removed one is gone.
  await save({ colour: { Comment: 'Dark' }, sign: add('Ben') });
  expect(pictures().sort()).toEqual(['Ben', 'plate']);
  await save({ plate: { Values: [], picture: null } });
  expect(pictures()).toEqual(['Ben']);

  await app.sync();
  const { records } = app.device.cloud;
  expect(records.list('CheckListData')).toHaveLength(2);
  expect(records.get('CheckListData', recordOf()?.CheckListDataId ?? '')?.Answers).toMatchObject({
    level: { Values: ['low'] },
    colour: { Comment: 'Dark' },
  });
  expect(records.list('Attachment').filter(({ ChangeControl }) => !ChangeControl?.Deleted)).toHaveLength(1);
  expect(selectChecklists(app.store.getState()).map(({ isDone }) => isDone)).toEqual([true, true]);
});

it('joins the answers of all users by question, the newest first, and loses nobody’s', async () => {
  await start();
  const shown = () => mapValues(selectJoinedAnswers(app.store.getState(), first)?.answers ?? {}, toText);
  const toText = ({ Values }: { Values?: string[] }) => Values?.join();
  await save({ level: { Values: ['low'] }, colour: { Values: ['red'] } });
  // A colleague has answered offline, and the cloud gets it later. This device's own stamps can run some milliseconds ahead.
  const { records } = app.device.cloud;
  records.put('CheckListData', {
    ...recordOf(),
    CheckListDataId: 'ben',
    Answers: { colour: { Values: ['blue'] }, plate: { Values: ['IMAGE'] } },
    ChangeControl: { UserId: 'ben@example.com', TimeStamp: Date.now() + 1000 },
  });
  await app.sync();
  expect(shown()).toEqual({ level: 'low', colour: 'blue', plate: 'IMAGE' });

  await save({ level: { Values: ['full'] } });
  expect(shown()).toEqual({ level: 'full', colour: 'blue', plate: 'IMAGE' });
  expect(Object.keys(recordOf()?.Answers ?? {})).toEqual(['level']);

  // What is cleared stays cleared.
  await save({ colour: { Values: [''] } });
  await save({ level: { Values: ['low'] } });
  await app.sync();
  expect(shown()).toEqual({ level: 'low', plate: 'IMAGE' });
  expect(records.list('CheckListData')).toHaveLength(2);
  expect(records.get('CheckListData', 'ben')?.Answers).toHaveProperty('colour.Values', ['blue']);

  await save({ level: { Values: [''] }, plate: { Values: [], picture: null } });
  expect(selectChecklists(app.store.getState())[0]?.status).toBe(CheckListStatus.OPEN);
});

it.each([
  ['later', 60_000, 'there'],
  ['earlier', -60_000, 'here'],
])(
  'shows the newest of two pictures if the user has taken one %s on another device',
  async (_, by, shown) => {
    await start();
    await save({ plate: add('here') });
    await app.sync();
    const { records } = app.device.cloud;
    const [here] = records.list('Attachment');
    const ChangeControl = { ...here?.ChangeControl, TimeStamp: (here?.ChangeControl?.TimeStamp ?? 0) + by };
    records.put('Attachment', { ...here, DocumentId: 'other', Description: 'there', ChangeControl });
    await app.sync();
    expect(pictures()).toHaveLength(2);
    const joined = selectJoinedAnswers(app.store.getState(), first);
    const found = joined && findPictures(selectWosaAttachments(app.store.getState()), joined);
    expect(found?.plate?.Description).toBe(shown);
  },
);

it('finds answers for which the cloud has left out the empty ids of task and asset', async () => {
  await start();
  app.device.cloud.records.put('CheckListData', {
    CheckListDataId: 'permit',
    CheckListId: 'heat',
    OrderId: 'pump',
    Answers: { who: { Values: ['Ben'] } },
    ChangeControl: { UserId: 'ada@example.com' },
  });
  await app.sync();
  const permit: ChecklistOwner = { type: 'WORK_PERMIT', checklistId: 'heat' };
  expect(selectJoinedAnswers(app.store.getState(), permit)?.answers.who?.Values).toEqual(['Ben']);
});

it('deletes a record without answers', async () => {
  await start();
  await save({ level: { Values: ['low'] }, hidden: { Values: ['not shown'] } }, second);
  expect(Object.keys(recordOf(second)?.Answers ?? {})).toEqual(['level']);
  await save({ level: { Values: [''] } }, second);
  expect(recordOf(second)).toBeUndefined();
});

it('says that a write has failed, and stores only one record at the next try', async () => {
  await start();
  app.device.killAfter(1);
  await expect(save({ level: { Values: ['low'] }, sign: add('Ada') })).rejects.toThrow();
  expect(app.reports.map(({ kind }) => kind)).toEqual(['error']);
  app.device.killAfter(100);
  await save({ level: { Values: ['low'] }, sign: add('Ada') });
  await app.sync();
  expect(app.device.cloud.records.list('CheckListData')).toHaveLength(1);
  expect(app.device.cloud.records.list('Attachment')).toHaveLength(1);
});

it('holds the work until each user has given the permits that are on the device', async () => {
  await start();
  const open = () => selectUnfinishedWorkOrderTaskPermitIds(app.store.getState());
  const permit: ChecklistOwner = { type: 'WORK_PERMIT', checklistId: 'heat' };
  expect(open()).toEqual(['heat']);
  expect(open()).toBe(open());
  await save({ who: { Values: ['Ben'] } }, permit);
  expect(open()).toEqual([]);
  const reload = app.store.dispatch.orders.loadOpen();
  expect(open()).toEqual([]);
  await reload;
  expect(open()).toEqual([]);
  app.store.dispatch.app.setUser({ Email: 'ben@example.com' });
  expect(open()).toEqual(['heat']);
});

it('holds the start and the end of the work while their questions are missing, and fetches them', async () => {
  const keys = checklistOf('keys', 'WORK_COMPLETE', { who: { type: TEXT } });
  const ids = { WorkPermitCheckListIds: ['heat'], WorkCompleteCheckListIds: ['keys', 'withdrawn'] };
  const files: (typeof heat.file)[] = [];
  app = await startWithOrder(
    { CheckList: [heat.record, keys.record], WorkOrderTask: [task('0010', ids)] },
    files,
  );
  const { dispatch, getState } = app.store;
  expect(selectUnfinishedWorkOrderTaskPermitIds(getState())).toEqual(['heat']);
  await dispatch.orders.loadOpen();
  await dispatch.checklist.getMissingChecklists();
  expect(selectUnfinishedWorkOrderTaskPermitIds(getState())).toEqual(['heat']);
  expect(selectCompletionChecklistIds(getState())).toEqual(['keys']);
  expect(selectChecklist(getState(), 'heat')).toBeUndefined();
  files.push(heat.file, keys.file);
  await dispatch.checklist.getMissingChecklists();
  expect(selectChecklist(getState(), 'heat')).toBeDefined();
  expect(selectCompletionChecklistIds(getState())).toEqual(['keys']);
});

it('stores the form of a part with its picture, and drops it from the staged ones', async () => {
  const part = checklistOf('part', 'PRODUCT_FORM', { name: { type: TEXT }, photo: { type: UPLOAD } });
  const settings = { OrganizationId: 'north', Organizations: ['north'], RelevantOrderTypes: ['REPAIR'] };
  app = await startWithOrder(
    {
      CheckList: [part.record],
      WorkOrderSettings: [
        { ...settings, WorkOrderSettingsId: 'repairs', Product: { ProductForms: ['part'] } },
      ],
    },
    [part.file],
  );
  const { dispatch, getState } = app.store;
  await dispatch.checklist.getChecklistBlobs();
  await dispatch.orders.loadOpen();
  const stage = (changes: AnswerChanges) =>
    dispatch.products.setStagedForms({
      assignmentId: 'pump-ada',
      forms: [{ productId: 'hose', checklistId: 'part', changes }],
    });
  stage({ name: { Values: ['Hose'] }, photo: add('hose') });
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(writeProductForms()).rejects.toThrow();
  app.device.broken.clear();
  await writeProductForms();
  stage({ name: { Values: ['Long hose'] } });
  await writeProductForms();
  await writeProductForms();
  expect(selectProductForms(getState())).toEqual([{ productId: 'hose', checklistId: 'part', title: 'part' }]);
  await app.sync();
  const stored = app.device.cloud.records.list('CheckListData');
  expect(stored).toMatchObject([
    { CheckListDataId: 'hose', Answers: { name: { Values: ['Long hose'] }, photo: { Values: ['IMAGE'] } } },
  ]);
  expect(pictures()).toEqual(['hose']);

  await dispatch.checklistData.deleteChecklist('hose');
  expect(selectProductForms(getState())).toEqual([]);
  expect(pictures()).toEqual([]);
});
