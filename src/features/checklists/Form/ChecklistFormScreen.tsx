/*
 * Opens the checklist named by the route's owner for editing, or only for reading if it is locked.
 * The outer component finds the checklist and shows a placeholder while there is none; the inner
 * one connects the answers, their saving, the body and the footer. Its key is built from the
 * owner's values, so another owner gets a fresh form and not the answers of the last one.
 */
import { useSelector } from 'react-redux';
import { ActionFooter } from '~/components/ActionFooter';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import type { NormalizedChecklist } from '~/models/checklists/document';
import type { ChecklistOwner } from '~/models/checklists/joinAnswers';
import { findUnreadNumbers } from '~/models/checklists/rules';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { ChecklistBody } from '../ChecklistBody';
import { MissingChecklist } from '../MissingChecklist';
import { useAnswerSaving } from '../useAnswerSaving';
import { useAnswers } from '../useAnswers';
import { useChecklist } from '../useChecklist';

/** The checklist of a task or an asset. */
export function ChecklistFormScreen() {
  const { owner, isLocked = false } = useRouteParams(ERoute.CHECKLIST_FORM);
  const checklist = useChecklist(owner.checklistId);
  if (!checklist) return <MissingChecklist />;
  return (
    <ChecklistForm
      key={Object.values(owner).join(' ')}
      checklist={checklist}
      owner={owner}
      isLocked={isLocked}
    />
  );
}

interface Props {
  checklist: NormalizedChecklist;
  owner: ChecklistOwner;
  isLocked: boolean;
}

function ChecklistForm({ checklist, owner, isLocked }: Props) {
  const { t } = useTranslation('commons');
  const assignmentId = useSelector(
    ({ workOrderSchedulingAssignment }: RootState) => workOrderSchedulingAssignment.selectedId,
  );
  // Built from the assignment and the owner, so the same checklist on another task or assignment
  // gets another string. The answers and the requests must receive the same one, as it links the
  // two.
  const ticketOwner = ['answers', assignmentId, ...Object.values(owner)].join(' ');
  const answering = useAnswers(owner, { isLocked, ticketOwner });
  const { isSaving, attempts, close, submit, cancel } = useAnswerSaving(checklist, answering);
  // A locked form gets neither requests nor a submit handler. `findUnreadNumbers` replaces the
  // body's default check for required answers, so what is marked after a refused attempt differs
  // from the gates before a status change.
  return (
    <>
      <ChecklistBody
        {...answering}
        checklist={checklist}
        isLocked={isLocked}
        attempts={attempts}
        findMissing={findUnreadNumbers}
        requests={isLocked ? undefined : { owner: ticketOwner, assetId: owner.assetId }}
      />
      <ActionFooter
        onCancel={cancel}
        submitLabel={t('save')}
        onSubmit={isLocked ? undefined : () => submit(close)}
        isSubmitDisabled={!answering.isEdited}
        loading={isSaving}
      />
    </>
  );
}
