import { useState } from 'react';
import { ActionFooter } from '~/components/ActionFooter';
import type { NormalizedChecklist } from '~/models/checklists/document';
import type { ChecklistOwner } from '~/models/checklists/joinAnswers';
import { isPassed } from '~/models/checklists/rules';
import { useNavigation } from '~/routing/useNavigation';
import { ChecklistBody } from '../ChecklistBody';
import { MissingChecklist } from '../MissingChecklist';
import { useAnswerSaving } from '../useAnswerSaving';
import { useAnswers } from '../useAnswers';
import { useChecklist } from '../useChecklist';

interface RunnerProps {
  /** The checklists to complete, one after the other. */
  owners: ChecklistOwner[];
  /** The label of the button, without the number. */
  getLabel: (isLast: boolean) => string;
  isModal?: boolean;
  /** Called after the last one. Answers whether everything that follows has worked; if not, the last one stays open. */
  callback?: () => Promise<boolean>;
}

/** Checklists that the user must complete before an order gets a new status. */
export function ChecklistRunner({ owners, getLabel, isModal = false, callback }: RunnerProps) {
  const { goBack } = useNavigation();
  const [place, setPlace] = useState(0);
  const owner = owners[place];
  const checklist = useChecklist(owner?.checklistId ?? '');
  if (!owner || !checklist)
    return (
      <>
        <MissingChecklist />
        <ActionFooter isModal={isModal} onCancel={goBack} />
      </>
    );
  const isLast = place === owners.length - 1;
  const number = owners.length > 1 ? ` ${place + 1}/${owners.length}` : '';
  return (
    <GateForm
      key={owner.checklistId}
      checklist={checklist}
      owner={owner}
      isModal={isModal}
      submitLabel={getLabel(isLast) + number}
      onContinue={async () => (isLast ? callback?.() : setPlace(place + 1))}
    />
  );
}

interface GateFormProps {
  checklist: NormalizedChecklist;
  owner: ChecklistOwner;
  isModal: boolean;
  submitLabel: string;
  onContinue: () => Promise<unknown>;
}

function GateForm({ checklist, owner, isModal, submitLabel, onContinue }: GateFormProps) {
  const answering = useAnswers(owner);
  const { isSaving, attempts, refuse, submit, cancel } = useAnswerSaving(checklist, answering);
  const goOn = () => (isPassed(checklist, answering.answers) ? submit(onContinue) : refuse());
  return (
    <>
      <ChecklistBody {...answering} checklist={checklist} attempts={attempts} />
      <ActionFooter
        isModal={isModal}
        onCancel={cancel}
        onSubmit={goOn}
        submitLabel={submitLabel}
        loading={isSaving}
      />
    </>
  );
}
