/*
 * Lists the parts of the selected assignment from two sources, forms staged in the store and
 * records already saved, and moves the first into the second. A part keeps its product id on the
 * way, because `storeAnswers` uses that id as the record's `CheckListDataId`.
 */
import { createCachedSelector } from '~/core/cachedSelector';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { CheckListBlobType } from '~/schema';
import { selectChecklist, selectLoaded } from './checklist';
import { selectRecords } from './checklistData';
import { storeAnswers } from './storeAnswers';

const type = CheckListBlobType.PRODUCT_FORM;

export const selectStagedForms = ({ products, workOrderSchedulingAssignment }: RootState) =>
  products.stagedForms[workOrderSchedulingAssignment.selectedId] ?? none;
/**
 * One shared array, so that the selector answers the same object as long as nothing is staged.
 */
const none: RootState['products']['stagedForms'][string] = [];

/** The parts of the selected assignment that aren't kept in stock, staged ones first. Each was described in a form. */
export const selectProductForms = createCachedSelector(
  state => [
    selectLoaded(state)?.byId,
    selectRecords(state),
    selectStagedForms(state),
    state.workOrderSchedulingAssignment.selectedId,
  ],
  (checklists = {}, records = [], staged, assignmentId) => {
    // While a form has been saved but not yet dropped, it is in both sources. The staged one wins,
    // so the part isn't listed twice.
    const stored = records
      .filter(({ WorkOrderSchedulingAssignmentId }) => WorkOrderSchedulingAssignmentId === assignmentId)
      .map(({ CheckListDataId = '', CheckListId = '' }) => ({
        productId: CheckListDataId,
        checklistId: CheckListId,
      }))
      .filter(({ productId }) => !staged.some(form => form.productId === productId));
    return [...staged, ...stored].flatMap(({ productId, checklistId }) => {
      // Records of other kinds of checklists carry the assignment's id too, and are left out here,
      // as are forms whose checklist isn't loaded.
      const checklist = checklists[checklistId];
      return checklist?.type === type ? { productId, checklistId, title: checklist.title } : [];
    });
  },
);

/** Stores what the user has answered in the forms of parts. Each is dropped as soon as it is stored. Answers their number. */
export async function writeProductForms(): Promise<number> {
  const state = store.getState();
  const assignmentId = state.workOrderSchedulingAssignment.selectedId;
  const forms = selectStagedForms(state);
  for (const form of forms) {
    const { productId, checklistId, changes } = form;
    const checklist = await orReport(selectChecklist(state, checklistId));
    await storeAnswers({ checklist, owner: { type, checklistId, productId }, changes }, state);
    // Read again, because the staged forms may have changed during the save. If a save throws, its
    // form and those after it stay staged.
    const left = store.getState().products.stagedForms[assignmentId] ?? [];
    store.dispatch.products.setStagedForms({ assignmentId, forms: left.filter(other => other !== form) });
  }
  return forms.length;
}
