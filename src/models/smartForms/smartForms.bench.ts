/*
 * Times one edit of a text answer together with the save that stores it, in two forms of 300
 * questions, one plain and one with ten stored pictures. The setup runs once, before the timing:
 * it starts an app with an order, opens both forms and fills in the pictures. What is timed is the
 * function that each opened form leaves behind.
 */
import { bench, describe } from 'vitest';
import { startWithOrder } from '~tests/order';
import { selectSmartForms } from './smartForm';
import { openForm } from './writeForm';

const PICTURES = 10;
const ids = Array.from({ length: 300 }, (_, index) => `Q${index}`);
const forms = ['PLAIN', 'PICTURES'];

const { store } = await startWithOrder({
  Asset: [{ AssetId: 'MOTOR', SmartFormIds: forms }],
  WorkOrder: [{ OrderId: 'pump', OrderTypeId: 'REPAIR', OrganizationId: 'north', AssetId: 'MOTOR' }],
  SmartForm: forms.map(SmartFormId => ({ SmartFormId, Items: [{ SectionId: SmartFormId }] })),
  SmartFormSection: forms.map(SmartFormId => ({
    SectionId: SmartFormId,
    SmartFormId,
    QuestionIds: ids.map(id => ({ QuestionId: SmartFormId + id })),
  })),
  SmartFormQuestion: forms.flatMap(SmartFormId =>
    ids.map((id, index) => ({
      QuestionId: SmartFormId + id,
      SmartFormId,
      QuestionType: index < PICTURES ? 'UPLOAD' : 'SHORT_TEXT',
    })),
  ),
});
await store.dispatch.smartForm.getOrderSmartForm();

const picture = { base64: 'A'.repeat(500_000), name: '', extension: 'jpg', mimetype: 'image/jpeg', size: 0 };

const [plain, withPictures] = await Promise.all(
  selectSmartForms(store.getState()).map(async entry => {
    const form = await openForm(entry, store.getState());
    if (entry.SmartFormId === 'PICTURES')
      for (const id of ids.slice(0, PICTURES)) form.change(entry.SmartFormId + id, { picture });
    // The pictures are stored here, outside the timed part. Later saves find the same picture
    // objects attached and don't write them again.
    await form.save();
    // The count makes the text of each run differ from the one before.
    let strokes = 0;
    return async () => {
      form.change(`${entry.SmartFormId}Q200`, { Values: [`text ${strokes++}`] });
      await form.save();
    };
  }),
);

describe('an edit in a form of 300 questions, stored', () => {
  bench('without pictures', async () => plain?.());
  bench('with ten pictures', async () => withPictures?.());
});
