/*
 * Collects the checklists for completing the work and has the runner take the user through them,
 * calling the route's callback after the last.
 */
import { useState } from 'react';
import { store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectCompletionChecklistIds } from '~/models/checklists/checklistData';
import { useRouteParams } from '~/routing/useRouteParams';
import { CheckListBlobType, ERoute } from '~/schema';
import { ChecklistRunner } from './ChecklistRunner';

const type = CheckListBlobType.WORK_COMPLETE;

/** The checklists that the user must complete before the work can end. */
export function WorkCompleteChecklistScreen() {
  const { t } = useTranslation('commons');
  const { callback, isModal } = useRouteParams(ERoute.WORK_ORDER_COMPLETE_CHECKLIST);
  // Read from the store once, on mount. The runner remembers its place as an index, so a list that
  // shrank as checklists were completed would make it skip some.
  const [owners] = useState(() =>
    selectCompletionChecklistIds(store.getState()).map(checklistId => ({ type, checklistId })),
  );
  return (
    <ChecklistRunner owners={owners} getLabel={() => t('continue')} isModal={isModal} callback={callback} />
  );
}
