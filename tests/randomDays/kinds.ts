/*
 * Tells the random steps how to create, change and remove each kind of record through the app's
 * store. The keys are also names of pools, so a step can use them to read records and to build the
 * ids of the journal, such as `Comment` and a key. `field` names what the step looks for in the
 * stored record and what the journal expects to arrive.
 */
import { store } from '~/core/store';
import { writeProducts } from '~/features/products/models/writeProducts';
import { EStagedProductMode, TimeConfirmationField } from '~/schema';

const { ADD, REMOVE } = EStagedProductMode;

/**
 * A quantity of 0 removes the confirmation, any other adds: 7 gives `ADD`. The inputs that steps
 * draw count up from 1, so a drawn one never removes by accident.
 */
async function takeSeals(cloudId: string, quantity: number) {
  const mode = quantity ? ADD : REMOVE;
  const seals = {
    mode,
    cloudId,
    quantity,
    productId: 'SEAL',
    storageLocation: 'VAN',
    organizationId: 'north',
  };
  // The entry is only staged here. `writeProducts` has to follow.
  await store.dispatch.products.addStaged({ entries: [seals] });
  await writeProducts();
}

/**
 * What technicians record about the open order, each with the field that holds the user's input. `write` creates a record, or
 * changes the one with the given id.
 */
export const kinds = {
  Comment: {
    field: 'Text',
    write: (comment: string, id?: string) =>
      store.dispatch.comments.addComment({ id, comment, CommentType: '' }),
    remove: (id: string) => store.dispatch.comments.removeComment(id),
  },
  FollowUpTask: {
    field: 'Text',
    write: (followUpTask: string, id?: string) =>
      store.dispatch.followUpTask.addFollowUpTask({ id, followUpTask, code: '' }),
    remove: (id: string) => store.dispatch.followUpTask.removeFollowUpTask(id),
  },
  TimeConfirmation: {
    field: 'Text',
    write: (Text: string, TimeConfirmationId?: string) =>
      store.dispatch.timeConfirmations.addTimeConfirmation({
        TimeConfirmationId,
        Text,
        ActivityType: 'WORK',
        Type: TimeConfirmationField.TIME_FIELD_NUMBER,
        Date: Date.now(),
        Duration: 60,
      }),
    remove: (id: string) => store.dispatch.timeConfirmations.deleteTimeConfirmation(id),
  },
  ProductConfirmation: {
    field: 'Quantity',
    write: (quantity: string, id = '') => takeSeals(id, Number(quantity)),
    remove: (id: string) => takeSeals(id, 0),
  },
  Attachment: {
    field: 'Description',
    // An edited picture is a new one.
    write: (Description: string) =>
      store.dispatch.attachments.addAttachments([{ Description, Data: btoa(Description), Extension: 'png' }]),
    remove: (id: string) => store.dispatch.attachments.removeAttachmentById(id),
  },
};

export type Kind = keyof typeof kinds;
/**
 * `Object.keys` only promises strings, hence the cast. The order of the kinds decides which one a
 * draw picks.
 */
export const allKinds = Object.keys(kinds) as Kind[];
