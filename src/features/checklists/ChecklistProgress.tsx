import { ProgressBar } from '~/components';
import { useTranslation } from '~/i18n';
import type { NormalizedChecklist } from '~/models/checklists/document';
import {
  type ChecklistAnswers,
  findShownSections,
  getSectionStatus,
  isDone,
} from '~/models/checklists/rules';
import { CheckListStatus } from '~/schema';

interface Props {
  checklist: NormalizedChecklist;
  answers: ChecklistAnswers;
}

/** How many sections of a checklist are done. The bar turns red as soon as one of them has errors. */
export function ChecklistProgress({ checklist, answers }: Props) {
  const { t } = useTranslation();
  const sections = findShownSections(checklist, answers);
  const done = sections.map(section => getSectionStatus(section, answers)).filter(isDone);
  const counts = { current: done.length, total: sections.length };
  return (
    <ProgressBar
      {...counts}
      color={done.some(status => status !== CheckListStatus.COMPLETED) ? 'error' : 'main'}
      label={t('screens:Checklist.progress', counts)}
    />
  );
}
