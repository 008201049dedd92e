/*
 * Collects saves of the app's models together with the pools that they change. Each entry works in
 * two steps: the first prepares the state, for instance by staging pictures or parts, and the
 * second does the save, so that a caller can tell the writes of the one from those of the other.
 * All entries work on the app's current store. Records such as `pump-ada`, `meter` and `oil`
 * aren't created here and have to be loaded before an entry is used.
 */
import type { Change } from '~/core/api';
import { store } from '~/core/store';
import { captureTime, changeStatus, endTime } from '~/features/orders/models/workSteps';
import { selectComponents } from '~/features/products/models/orderParts';
import { writeProducts } from '~/features/products/models/writeProducts';
import { getStartValues } from '~/features/tickets/Form/startValues';
import { addAttachment } from '~/features/tools/ToolAttachments/toolFiles';
import { findHeld, getStagedPictures } from '~/models/attachments/attachments';
import { selectChecklist } from '~/models/checklists/checklist';
import { writeProductForms } from '~/models/checklists/productForms';
import type { GivenAnswers } from '~/models/checklists/storeAnswers';
import { toRejectionReason } from '~/models/orders/comments';
import { selectSmartForms } from '~/models/smartForms/smartForm';
import { openForm } from '~/models/smartForms/writeForm';
import { toStagingKey } from '~/models/tickets/staging';
import type { TicketPayload } from '~/models/tickets/ticket';
import { UtilsManager } from '~/platform';
import { EReport, MobileStatuses, TimeConfirmationField } from '~/schema';
import { EVENING, NIGHT } from './nightShift';

const { FINISHED, PAUSED, REJECTED, TRAVEL_BACK } = MobileStatuses;
const ADA = { Email: 'ada@example.com' };
const BOB = { Email: 'bob@example.com' };

const drawId = () => UtilsManager.generateUUID();

const png = { extension: 'png', mimetype: 'image/png', size: 3 };
/** A picture in the input of a form. Checklists take its type from `metadata`. */
const taken = (name: string) => ({ base64: btoa(name), name, ...png, metadata: png });
/** A picture on its way into a record. */
const picture = (name: string) => ({
  Data: btoa(name),
  Description: name,
  Extension: 'png',
  MetaInformation: { MimeType: 'image/png' },
});

/** Fills in the form of a request, with a picture. */
async function fillRequest(more: Partial<TicketPayload> = {}): Promise<TicketPayload> {
  // Read when the form is filled in rather than when the module loads, because the store is
  // created and its user loaded only when the app starts.
  const { user } = store.getState().app;
  // The id is settled before the picture is staged, since the picture refers to the request by it.
  // An edited request brings its own, such as `leak`.
  const ticketId = more.ticketId ?? (await drawId());
  // This has to be finished before the payload is built: `getStagedPictures` reads the state
  // below, and would otherwise miss this picture.
  await store.dispatch.attachments.addAttachments([
    { ...picture('drop'), ObjectId: ticketId, ObjectType: 'Ticket', isStaged: true },
  ]);
  // `more` is spread last, so a caller can replace any of these values. What it doesn't name, such
  // as the order `pump`, stays.
  return {
    ticketId,
    values: getStartValues({ user, title: 'Drips', assetId: 'meter' }),
    creationType: 'IsFollowOn',
    orderId: 'pump',
    assignmentId: 'pump-ada',
    pictures: getStagedPictures(store.getState(), ticketId),
    status: { StatusCategoryTypeId: 'Ticket~OPEN', StatusCategoryKey: 'OPEN' },
    isDamageEndShown: false,
    ...more,
  };
}

/** Raises a request from an answer or a reading. */
const raiseRequest = async (owner: string, answerId: string) =>
  store.dispatch.ticket.addStagedTicket({ [toStagingKey(owner, answerId)]: await fillRequest() });

/** The user has booked the time of the timer before the status changes. */
const isBooked = async () => true;

/** Prepares a report. `end` stores it together with the end of the work. */
async function fillReport(end: (report: Change[]) => Promise<unknown>) {
  // The same addresses and report type serve to generate the report and to submit it. Only the
  // submission also gets `store`, which receives the report's changes and saves them along with
  // its own.
  const { signature } = store.dispatch;
  const given = { emails: [ADA.Email], reportType: EReport.SERVICE_REPORT };
  signature.setOrganization('north');
  await signature.generateServiceReport(given);
  await captureTime(isBooked);
  return () => signature.submitServiceReport({ ...given, store: end });
}

/**
 * Two entries share this form. With direct processing the save also changes Status and is complete
 * after this call. Without it, the entry uploads the order in a second call.
 */
const createOrder = (hasDirectProcessing: boolean) =>
  store.dispatch.orders.createWorkOrder({
    Title: 'Paint the pump',
    OrderTypeId: 'REPAIR',
    StartDate: NIGHT,
    images: [picture('rust')],
    isFollowUp: true,
    hasDirectProcessing,
  });

/**
 * All saves of several records, and some of single ones. Each has the pools that it changes on the device or in the cloud,
 * and a function that fills in its form and answers what the button does.
 */
export const everySave: Record<string, [pools: string, fill: () => Promise<() => Promise<unknown>>]> = {
  'a status that ends the timer': [
    'Status timer',
    async () => {
      // The time is captured during the preparation, so the button only changes the status. That
      // is why the entry names Status and the timer, but not TimeConfirmation.
      await captureTime(isBooked);
      return () => changeStatus(PAUSED);
    },
  ],
  'a status that starts another activity': [
    'Status timer',
    async () => {
      await captureTime(isBooked);
      return () => changeStatus(TRAVEL_BACK);
    },
  ],
  'the time of the timer, over midnight': [
    'TimeConfirmation timer',
    async () => {
      // `capturedUntil` lies on the other side of midnight from `Date`. Of the entries that save
      // times, this is the one that also changes the timer.
      const time = { ActivityType: '1', Type: '', Date: EVENING, capturedUntil: NIGHT };
      return () => store.dispatch.timeConfirmations.addTimeConfirmation(time);
    },
  ],
  'a time of two people': [
    'TimeConfirmation',
    async () => {
      // A single call carries both people in `Users`, instead of one call for each.
      const Type = TimeConfirmationField.TIME_FIELD_RANGE;
      const time = { ActivityType: '1', Type, Date: EVENING, Users: [ADA, BOB] };
      return () => store.dispatch.timeConfirmations.addTimeConfirmation(time);
    },
  ],
  'the release of several times': [
    'TimeConfirmation',
    async () => {
      const { getTimeRange, releaseTimes, setDays } = store.dispatch.times;
      // `releaseTimes` is called without arguments, so the days have to be chosen and their times
      // loaded first. Here the range is a single day.
      setDays({ start: EVENING, end: EVENING });
      await getTimeRange(EVENING);
      return releaseTimes;
    },
  ],
  'a part with an exchanged unit': [
    'ComponentExchange ProductConfirmation ProductStock',
    async () => {
      // Takes the first component without a serial id, which the staging below then gives `M2`.
      const unit = selectComponents(store.getState()).find(({ serialId }) => !serialId);
      const componentId = unit?.componentId ?? '';
      await store.dispatch.componentExchange.stageComponent({ componentId, serialId: 'M2' });
      // Gets no arguments, so the exchange has to be staged before it is called.
      return writeProducts;
    },
  ],
  'the removal of such a part': [
    'ComponentExchange ProductConfirmation ProductStock',
    async () => {
      // Prepared like the exchange and saved by the same function, hence the same three pools.
      await store.dispatch.componentExchange.removeComponent('unit');
      return writeProducts;
    },
  ],
  "the form of a part that isn't in stock, with a picture": [
    'Attachment CheckListData',
    async () => {
      // The answer `photo` has only the word IMAGE as its value, and the picture itself travels
      // beside it. So the entry names Attachment as well as CheckListData.
      const changes = { name: { Values: ['Hose'] }, photo: { Values: ['IMAGE'], picture: taken('hose') } };
      // A freshly drawn id stands for the part, as it has no product in stock to refer to.
      const form = { productId: await drawId(), checklistId: 'hose', changes };
      store.dispatch.products.setStagedForms({ assignmentId: 'pump-ada', forms: [form] });
      return writeProductForms;
    },
  ],
  'the removal of such a form': [
    'Attachment CheckListData',
    async () => () => store.dispatch.checklistData.deleteChecklist('old hose'),
  ],
  'a checklist with a signature and a request': [
    'Attachment CheckListData ObjectRelation Status Ticket',
    async () => {
      const checklist = selectChecklist(store.getState(), 'oil');
      // Stops during the preparation, so that a record that isn't loaded can't be mistaken for a
      // failed save.
      if (!checklist) throw new Error('The checklist is not loaded.');
      // The request is staged under its owner and the id of the answer. The owner must be the same
      // text as `ticketOwner` below, and `level` the same id as in `changes`, or the two wouldn't
      // belong together.
      await raiseRequest('oil of the pump', 'level');
      const answers: GivenAnswers = {
        checklist,
        owner: { type: 'CHECKLIST', checklistId: 'oil', taskId: 'pump-0010' },
        changes: { level: { Values: ['low'] }, sign: { Values: ['IMAGE'], picture: taken('Ada') } },
        ticketOwner: 'oil of the pump',
      };
      return () => store.dispatch.checklistData.saveAnswers(answers);
    },
  ],
  'a smart form with pictures and a request': [
    'Attachment ObjectRelation SmartFormData Status Ticket',
    async () => {
      // Uses the first form that the selector gives, whatever its id.
      const [entry] = selectSmartForms(store.getState());
      if (!entry) throw new Error('The form is not loaded.');
      const form = await openForm(entry, store.getState());
      form.change('front', { picture: taken('front') });
      form.change('back', { picture: taken('back') });
      // The opened form has an id of its own, which serves as the owner of the request. It is
      // known only after `openForm`, so the request can't be raised earlier.
      await raiseRequest(form.id, 'front');
      // Handed over without its object, so `submit` can't rely on `this`.
      return form.submit;
    },
  ],
  'a reading with a request': [
    'Attachment MeasuringDocument ObjectRelation Status Ticket',
    async () => {
      // Owner and answer follow the same rule as for the checklist: `readings of the meter`
      // returns as `ticketOwner`, and `hours` as the key in `form`.
      await raiseRequest('readings of the meter', 'hours');
      const readings = { assetId: 'meter', form: { hours: '7' }, ticketOwner: 'readings of the meter' };
      return () => store.dispatch.measuringDocuments.addMeasuringDocuments(readings);
    },
  ],
  'a replaced device with its picture and a new location': [
    'Asset AssetUpdate Attachment DeviceReplacement',
    async () => () =>
      store.dispatch.deviceReplacement.createUpdateDeviceReplacement({
        type: 'Removal',
        data: { AssetId: 'meter' },
        details: [{ Key: 'Location', Value: 'Attic' }],
        images: [{ base64: btoa('meter'), name: 'meter', extension: 'png', mimetype: 'image/png', size: 5 }],
      }),
  ],
  'the classification of an asset in two groups': [
    'AssetUpdate',
    async () => () =>
      store.dispatch.assetUpdate.createClassification({
        assetId: 'meter',
        isAssetBrowser: false,
        groups: ['size', 'colour'].map(groupId => ({ groupId, UpdatedFields: [{ Key: 'a', Value: ['1'] }] })),
      }),
  ],
  'a request with its status, a picture and the relation to its order': [
    'Attachment ObjectRelation Status Ticket',
    async () => {
      const filled = await fillRequest();
      return () => store.dispatch.ticket.updateTicket(filled);
    },
  ],
  'an edited request with another status and picture': [
    'Attachment Status Ticket',
    async () => {
      // `initial` holds the values before the edit. Its title is Leaks while the filled form says
      // Drips, so there is a difference to save. One picture is removed and the staged one is
      // added.
      const filled = await fillRequest({
        ticketId: 'leak',
        creationType: '',
        initial: getStartValues({ ticket: { Title: 'Leaks' }, user: {} }),
        removedPictureIds: ['of the leak'],
      });
      return () => store.dispatch.ticket.updateTicket(filled);
    },
  ],
  'a new order with direct processing': [
    'Attachment ObjectRelation Status WorkOrder WorkOrderSchedulingAssignment WorkOrderTask',
    async () => () => createOrder(true),
  ],
  'a new order that the cloud creates': [
    'Attachment ObjectRelation WorkOrder WorkOrderSchedulingAssignment WorkOrderTask',
    async () => async () => {
      await createOrder(false);
      // Must wait for the creation, since it uploads the orders that are already on the device.
      await store.dispatch.orders.uploadLocalWorkOrders();
    },
  ],
  'an edited order': [
    'WorkOrder',
    async () => () => store.dispatch.orders.editOrder({ Description: 'It drips', Priority: 'HIGH' }),
  ],
  'an added task': [
    'WorkOrderSchedulingAssignment WorkOrderTask',
    async () => () => store.dispatch.tasks.createTaskForOrder({ Duration: NIGHT, Title: 'Clean up' }),
  ],
  'a rejected order with the reason': [
    'Comment Status',
    async () => async () => {
      // The reason is first turned into a change of its own and then passed along in `more`, so
      // that a single call saves the comment together with the status.
      const reason = await toRejectionReason('No ladder', 'lamp-ada');
      await store.dispatch.status.changeStatus({ id: 'lamp-ada', status: REJECTED, more: [reason] });
    },
  ],
  'a report that ends an order': [
    'Attachment Message Status timer',
    () => fillReport(report => changeStatus(FINISHED, report)),
  ],
  'the report of a co-worker, who only ends the timer': [
    'Attachment Message timer',
    () => fillReport(endTime),
  ],
  'several pictures': [
    'Attachment',
    async () => () => store.dispatch.attachments.addAttachments([picture('front'), picture('back')]),
  ],
  'an edited picture': [
    'Attachment',
    async () => {
      const held = findHeld(store.getState(), 'of the pump');
      if (!held) throw new Error('The picture is not loaded.');
      // Everything but `Data` is taken over from the held picture, so this edits that record
      // instead of adding another.
      return () => store.dispatch.attachments.editAttachment({ ...held, Data: btoa('with an arrow') });
    },
  ],
  'several files for a tool': [
    'Attachment',
    async () => {
      const type = 'image/png';
      // The content is offered as a function, so it is encoded only when `read` is called. Both
      // names have three letters, which gives the size of 3.
      const files = ['one', 'two'].map(name => ({ name, type, size: 3, read: async () => btoa(name) }));
      return () => addAttachment(files, { Tool: { ToolId: 'saw' } });
    },
  ],
};
