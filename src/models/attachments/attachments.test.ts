/*
 * Runs the attachments model in a started app and follows pictures as they are loaded, added,
 * edited, removed and staged. The tests compare up to three places that have to agree: the store,
 * the records and the copies in the file cache. Most of them begin with openOrder, which fills the
 * shared app that the small lookup helpers read, so these can't be used before it. Failures are
 * produced by naming a device operation in the app's set of broken ones, and end when that set is
 * cleared.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { Api } from '~/core/api';
import { generatePath } from '~/core/helpers/files';
import { ESync } from '~/core/sync';
import { fileExists, listFiles, readFile } from '~/device/files';
import { startApp } from '~tests/app';
import { startWithOrder } from '~tests/order';
import type { CustomAttachment } from './attachmentRecords';
import { selectAttachments, selectedAttachment, selectWosaAttachments } from './attachments';

const png = (content: string) => `data:image/png;base64,${btoa(content)}`;
/**
 * The parts share an order and a group, which makes their owners colleagues. The organization
 * differs for each part, so a test can tell which assignment a new picture took it from.
 */
const part = (id: string) => ({
  WorkOrderSchedulingAssignmentId: id,
  OrderId: 'o1',
  GroupId: 'g',
  IsSplit: true,
  OrganizationId: `org-${id}`,
});
/**
 * The content is the picture's own id, so a file that was written for the wrong picture is
 * noticed. Fields in the last argument override the defaults.
 */
const stored = (DocumentId: string, WorkOrderSchedulingAssignmentId: string, more = {}) => ({
  DocumentId,
  WorkOrderSchedulingAssignmentId,
  ObjectId: 'o1',
  ObjectType: 'WorkOrder',
  DocumentType: 'IMAGE',
  Extension: 'png',
  Data: png(DocumentId),
  ...more,
});

/**
 * Each test has to assign this, because it is stopped after each one.
 */
let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

/** Opens the first assignment of a split order. */
async function openOrder(before = async () => {}) {
  // Three of these six records should appear under the order: "own", "colleague" and "from
  // creation". The assignment of "stranger" isn't among those set below, "of ticket" is listed
  // under the ticket, and "empty" has no content to show.
  app = await startApp({
    user: { Email: 'ada@example.com', MainOrganizationId: 'home' },
    records: {
      Attachment: [
        stored('own', 'a'),
        stored('colleague', 'b'),
        stored('stranger', 'c'),
        stored('from creation', ''),
        stored('of ticket', '', { ObjectId: 't1', ObjectType: 'Ticket' }),
        stored('empty', 'a', { Data: '' }),
      ],
    },
  });
  const { workOrderSchedulingAssignment, orders, attachments } = app.store.dispatch;
  workOrderSchedulingAssignment.setAssignments({ a: part('a'), b: part('b') });
  orders.setOrders({ o1: { OrderId: 'o1', TicketId: 't1' } });
  workOrderSchedulingAssignment.setSelectedId('a');
  orders.setSelectedId('o1');
  // Runs when the order is selected but its pictures aren't loaded yet.
  await before();
  await attachments.getAttachments();
  return attachments;
}

const keys = (pictures: CustomAttachment[]) => pictures.map(({ key }) => key);
const ofOrder = (id = 'o1') => selectAttachments(app.store.getState(), id);
const ofTicket = (id = 't1') => selectAttachments(app.store.getState(), id, 'Ticket');
const record = (id: string) => Api.get('Attachment', id);
const newPicture = {
  Data: btoa('new'),
  Extension: 'gif',
  Description: 'Leak',
  MetaInformation: { MimeType: 'image/gif' },
};

it('loads the pictures of all assignments of a split order and of its ticket, each with its file', async () => {
  await openOrder();
  expect(keys(ofOrder())).toEqual(['own', 'colleague', 'from creation']);
  expect(keys(ofTicket())).toEqual(['of ticket']);
  // Files hold the bare base64 text, without the "data:" prefix that the records have.
  for (const { key, uri } of [...ofOrder(), ...ofTicket()]) expect(await readFile(uri)).toBe(btoa(key));
});

it('adds a new picture to the selected order, and writes its content into a file', async () => {
  const { addAttachments } = await openOrder();
  await addAttachments([]);
  expect(app.reports).toEqual([]);
  await addAttachments([newPicture]);
  expect(app.reports).toEqual([{ kind: 'info', text: 'notifications:attachments.added' }]);

  const added = ofOrder().find(({ Description }) => Description === 'Leak');
  // The picture was given as bare base64, and the record gets its prefix from the MIME type.
  // Organization and assignment come from the selected assignment "a".
  expect(await record(added?.key ?? '')).toMatchObject({
    Data: `data:image/gif;base64,${btoa('new')}`,
    DocumentType: 'IMAGE',
    ObjectId: 'o1',
    ObjectType: 'WorkOrder',
    OrganizationId: 'org-a',
    WorkOrderSchedulingAssignmentId: 'a',
    MetaInformation: { MimeType: 'image/gif', OrderId: 'o1' },
  });
  expect(added?.uri).toBe(generatePath(`${added?.key}.gif`));
  expect(await readFile(added?.uri ?? '')).toBe(btoa('new'));
});

it('loads all pictures, even if one was added before', async () => {
  // The early picture already puts an entry into the store. Loading must not take that for a
  // complete list: three stored pictures and the new one make four.
  await openOrder(() => app.store.dispatch.attachments.addAttachments([newPicture]));
  expect(ofOrder()).toHaveLength(4);
});

it("adds a picture to an order that isn't selected", async () => {
  const { addAttachments } = await openOrder();
  await addAttachments([{ ...newPicture, ObjectId: 'o2' }]);
  expect(ofOrder()).toHaveLength(3);
  const { objectData } = app.store.getState().attachments;
  // The selected assignment belongs to "o1", so a picture of "o2" gets none. Since "o2" isn't in
  // the store either, the organization falls back to the user's main one, "home".
  expect(Object.values(objectData.o2 ?? {})).toMatchObject([
    { OrganizationId: 'home', WorkOrderSchedulingAssignmentId: '', MetaInformation: { OrderId: 'o2' } },
  ]);
});

it('tells an order without pictures from one that is not loaded', async () => {
  const attachments = await openOrder();
  const { workOrderSchedulingAssignment, orders } = app.store.dispatch;
  workOrderSchedulingAssignment.setAssignments({
    d: { WorkOrderSchedulingAssignmentId: 'd', OrderId: 'o2' },
  });
  workOrderSchedulingAssignment.setSelectedId('d');
  orders.setSelectedId('o2');
  await attachments.getAttachments();
  // An empty object under the assignment's id means loaded without pictures, while an order that
  // isn't loaded has no entry at all.
  expect(app.store.getState().attachments.data).toEqual({ d: {} });
});

describe('an edited picture', () => {
  const edit = async () => {
    const { editAttachment, setSelectedId } = await openOrder();
    setSelectedId('own');
    const opened = selectedAttachment(app.store.getState()) as CustomAttachment;
    return {
      opened,
      // The extension is cut from the description, so "Pump.png" is stored as "Pump". Every call
      // starts from the same opened picture, as a repeated attempt by the user would.
      save: () => editAttachment({ ...opened, Data: png('drawn on'), Description: 'Pump.png' }),
    };
  };

  it('replaces the old one', async () => {
    const { opened, save } = await edit();
    await save();
    const edited = ofOrder().find(({ Description }) => Description === 'Pump');
    // The edited picture has a new id, but takes the position of the old one.
    expect(keys(ofOrder())).toEqual([edited?.key, 'colleague', 'from creation']);
    // Removing a picture marks its record as deleted, so it can still be read here.
    expect(await record('own')).toMatchObject({ ChangeControl: { Deleted: 'X' } });
    expect(await record(edited?.key ?? '')).toMatchObject({ Data: png('drawn on') });
    expect([await fileExists(opened.uri), await fileExists(edited?.uri ?? '')]).toEqual([false, true]);
    expect(app.store.getState().attachments.selectedId).toBe('');
  });

  it('appears only once, however often removing the old one has failed', async () => {
    const { save } = await edit();
    // The new picture can still be stored, but removing the old one fails. Two failed attempts
    // must not leave two extra pictures in the list.
    app.device.broken.add('queryBusinessObject');
    await expect(save()).rejects.toThrow();
    await expect(save()).rejects.toThrow();
    expect(keys(ofOrder())).toEqual(['own', 'colleague', 'from creation']);
    app.device.broken.clear();
    await save();
    expect(keys(ofOrder())).toHaveLength(3);
    // Loading again reads the records, which shows that the failed attempts left no surplus ones
    // behind either.
    await app.store.dispatch.attachments.getAttachments();
    expect(keys(ofOrder())).toHaveLength(3);
  });

  it("that cannot be stored doesn't replace the old one", async () => {
    const { opened, save } = await edit();
    // Now the new record itself can't be written, so the old picture has to keep its place in the
    // list, its file and its unmarked record.
    app.device.broken.add('insertOrUpdateBusinessObject');
    await expect(save()).rejects.toThrow();
    expect(app.reports).toEqual([{ kind: 'error', text: 'screens:Error.description' }]);
    expect(keys(ofOrder())).toEqual(['own', 'colleague', 'from creation']);
    expect(await fileExists(opened.uri)).toBe(true);
    expect((await record('own'))?.ChangeControl?.Deleted).toBeFalsy();
  });
});

it('removes a picture of another assignment, but keeps it if its record could not be deleted', async () => {
  const { removeAttachment, setSelectedId } = await openOrder();
  setSelectedId('colleague');
  // A deletion is written as a mark on the record, so a broken write makes it fail.
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(removeAttachment()).rejects.toThrow();
  expect(ofOrder()).toHaveLength(3);

  app.device.broken.clear();
  await removeAttachment();
  expect(keys(ofOrder())).toEqual(['own', 'from creation']);
  expect(await record('colleague')).toMatchObject({ ChangeControl: { Deleted: 'X' } });
  expect(app.reports.at(-1)?.text).toBe('notifications:attachments.removed');
});

it('replaces the earlier picture for the same question', async () => {
  const { addChecklistAttachments } = await openOrder();
  const answer = (content: string) =>
    addChecklistAttachments({
      checklistDataId: 'c1',
      checklistDataAnswerId: 'q1',
      image: {
        base64: btoa(content),
        name: content,
        metadata: { mimetype: 'image/jpeg', size: 0, extension: 'jpg' },
      },
    });
  const first = await answer('first');
  const second = await answer('second');
  // Both answers share one document id and therefore one file. The second content must overwrite
  // the first, although a copy already exists under that name.
  expect(second?.documentId).toBe(first?.documentId);
  expect(await readFile(second?.iCustomAttachment?.uri ?? '')).toBe(btoa('second'));
  expect(
    selectWosaAttachments(app.store.getState()).filter(({ ObjectId }) => ObjectId === 'c1'),
  ).toHaveLength(1);
  // Without an image there is nothing to store.
  expect(
    await addChecklistAttachments({ checklistDataId: 'c1', checklistDataAnswerId: 'q1' }),
  ).toBeUndefined();
});

it('keeps pictures without a record until their order or ticket is saved', async () => {
  const { addAttachments, clearCacheAttachment, clearStagedPictures } = await openOrder();
  const isStaged = true;
  await addAttachments([{ ...newPicture, isStaged, ObjectType: 'Ticket', ObjectId: 't2' }]);
  await addAttachments([{ ...newPicture, isStaged, ObjectId: 'new order' }]);
  const [ticketPicture] = ofTicket('t2');
  const [orderPicture] = ofOrder('new order');
  expect(ofOrder()).toHaveLength(3);
  expect(await record(ticketPicture?.key ?? '')).toBeUndefined();

  // A reload keeps the pictures of an open form.
  await app.store.dispatch.app.syncAppData(ESync.FULL);
  expect(ofTicket('t2')).toEqual([ticketPicture]);

  // This is what saving the form does: the same picture is added again, no longer staged. It keeps
  // its id, and being detached it belongs to no assignment.
  await addAttachments([{ ...ticketPicture, isStaged: false, ObjectId: 't2', detached: true }]);
  // Clearing comes after saving, and must spare the picture that has a record by now.
  await clearStagedPictures('t2');
  expect(keys(ofTicket('t2'))).toEqual([ticketPicture?.key]);
  expect(await fileExists(ticketPicture?.uri ?? '')).toBe(true);
  expect(await record(ticketPicture?.key ?? '')).toMatchObject({ WorkOrderSchedulingAssignmentId: '' });

  // Clearing the ticket's pictures leaves those of the other open form alone.
  expect(ofOrder('new order')).toEqual([orderPicture]);
  await clearCacheAttachment('WorkOrder');
  expect(ofOrder('new order')).toEqual([]);
  expect(await fileExists(orderPicture?.uri ?? '')).toBe(false);
});

it('keeps copies of pictures only as long as their records are on the device', async () => {
  // One id names the picture and its order, and begins the assignment's id: "lamp" belongs to
  // "lamp-ada".
  const picture = (id: string) => ({ ...stored(id, `${id}-ada`), ObjectId: id });
  const started = await startWithOrder({
    WorkOrder: [{ OrderId: 'lamp', OrderTypeId: 'REPAIR' }],
    WorkOrderSchedulingAssignment: [
      { WorkOrderSchedulingAssignmentId: 'lamp-ada', OrderId: 'lamp', UserId: 'ada@example.com' },
    ],
    Attachment: [picture('pump'), picture('lamp')],
  });
  app = started;
  const { dispatch } = app.store;
  const open = (id: string) => {
    dispatch.orders.setSelectedId(id);
    dispatch.workOrderSchedulingAssignment.setSelectedId(`${id}-ada`);
    return dispatch.attachments.getAttachments();
  };
  // Both orders are opened in turn, so copies of both pictures exist although only "pump" stays
  // selected.
  await open('lamp');
  await open('pump');
  await dispatch.attachments.addAttachments([{ ...newPicture, isStaged: true }]);
  const copies = () => listFiles(generatePath(''));
  // The staged picture has no record, so its copy has to survive the cleanup for another reason
  // than the one of "pump".
  const [staged = ''] = Object.values(app.store.getState().attachments.cacheData.WorkOrder ?? {}).map(
    ({ uri }) => uri,
  );
  expect((await copies()).sort()).toEqual(
    [generatePath('lamp.png'), generatePath('pump.png'), staged].sort(),
  );

  // Only the assignment is removed in the cloud. The sync has to take the picture's copy with it.
  app.device.cloud.records.remove('WorkOrderSchedulingAssignment', 'lamp-ada');
  await started.sync();
  // The copy may disappear only after the sync has ended, so this waits until two files are left.
  await expect.poll(copies).toHaveLength(2);
  expect((await copies()).sort()).toEqual([generatePath('pump.png'), staged].sort());
});
