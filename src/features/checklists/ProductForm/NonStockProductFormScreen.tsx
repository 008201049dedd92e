/*
 * Edits the form of a part and keeps the result in the store's staged forms, to be saved later
 * with the spare parts. Answers start from what is stored and what was staged before; submitting
 * checks them, then replaces the staged entry of this part and leaves those of other parts alone.
 * A part without an id is new and receives one when it is first staged.
 */
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { ActionFooter } from '~/components/ActionFooter';
import { useSaving } from '~/components/form';
import { isEntryDisabled } from '~/core/helpers/records';
import { type RootState, store } from '~/core/store';
import { selectJoinedAnswers } from '~/models/checklists/checklistData';
import type { NormalizedChecklist } from '~/models/checklists/document';
import type { ChecklistOwner } from '~/models/checklists/joinAnswers';
import { selectStagedForms } from '~/models/checklists/productForms';
import { isPassed } from '~/models/checklists/rules';
import { UtilsManager } from '~/platform';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { CheckListBlobType, ERoute } from '~/schema';
import { ChecklistBody } from '../ChecklistBody';
import { MissingChecklist } from '../MissingChecklist';
import { useAnswers } from '../useAnswers';
import { useChecklist } from '../useChecklist';

const type = CheckListBlobType.PRODUCT_FORM;

/** The form that describes a part which isn't kept in stock. It is staged until the spare parts are saved. */
export function NonStockProductFormScreen() {
  const { checklistId, productId = '', isLocked = false } = useRouteParams(ERoute.NON_STOCK_PRODUCT_FORM);
  const checklist = useChecklist(checklistId);
  if (!checklist) return <MissingChecklist />;
  return (
    <ProductForm
      key={`${checklistId} ${productId}`}
      checklist={checklist}
      owner={{ type, checklistId, productId }}
      isLocked={isLocked}
    />
  );
}

interface Props {
  checklist: NormalizedChecklist;
  owner: ChecklistOwner;
  isLocked: boolean;
}

function ProductForm({ checklist, owner, isLocked: isShownOnly }: Props) {
  const { goBack } = useNavigation();
  const { checklistId, productId = '' } = owner;
  // Present only if the part has stored answers of its own. It decides below whether an unchanged
  // form can be dropped and what deleting means.
  const record = useSelector((state: RootState) => selectJoinedAnswers(state, owner)?.own);
  const isLocked = isEntryDisabled(record, 'CheckListData', isShownOnly);
  // Taken once, on mount, as the starting point of the answers. Later changes to the staged forms
  // don't alter it.
  const [staged] = useState(() =>
    selectStagedForms(store.getState()).find(form => form.productId === productId),
  );
  const answering = useAnswers(owner, { isLocked, staged: staged?.changes });
  const save = useSaving(answering.isEdited);
  const [isSaving, setSaving] = useState(false);
  const [attempts, setAttempts] = useState(0);

  /** Replaces what is staged for this part. */
  async function stage(form?: RootState['products']['stagedForms'][string][number]) {
    // Read at the time of the call and not during rendering, so that forms staged in the meantime
    // aren't lost when the whole list is written back. Called without a form, this removes the
    // part's entry.
    const state = store.getState();
    const others = selectStagedForms(state).filter(form => form.productId !== productId);
    store.dispatch.products.setStagedForms({
      assignmentId: state.workOrderSchedulingAssignment.selectedId,
      forms: form ? [...others, form] : others,
    });
  }
  async function submit() {
    // Each refusal raises the count, and it is the change in the count that makes the body open
    // the first section with a missing answer. A mere flag would work only once.
    if (!isPassed(checklist, answering.answers)) return setAttempts(attempts + 1);
    setSaving(true);
    await save(stageAnswers(), 'notifications:product.changed');
    setSaving(false);
  }
  async function stageAnswers() {
    const { changes } = answering;
    // A stored part may be as it was again.
    if (record && !Object.keys(changes).length) return stage();
    // For a new part `productId` is empty, so the filter in `stage` finds nothing to replace and
    // the form is added. With its own id it stays apart from other new parts.
    const id = productId || (await UtilsManager.generateUUID());
    await stage({ productId: id, checklistId, changes });
  }
  /** Of a stored part that was changed, this only drops the changes. */
  const remove = () => save(staged ? stage() : store.dispatch.checklistData.deleteChecklist(productId));
  // Deleting is offered only for an unlocked part that is staged or stored, so not for a blank new
  // form. A part that is only staged disappears with its entry; a stored one without staged
  // changes is deleted through `deleteChecklist`.
  return (
    <>
      <ChecklistBody {...answering} checklist={checklist} isLocked={isLocked} attempts={attempts} />
      <ActionFooter
        onCancel={goBack}
        onSubmit={isLocked ? undefined : submit}
        isSubmitDisabled={!answering.isEdited}
        loading={isSaving}
        onDelete={!isLocked && (staged || record) ? remove : undefined}
      />
    </>
  );
}
