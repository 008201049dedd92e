import { useState } from 'react';
import { store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectChecklistsByType } from '~/models/checklists/checklist';
import { useRouteParams } from '~/routing/useRouteParams';
import { CheckListBlobType, ERoute } from '~/schema';
import { ChecklistRunner } from './ChecklistRunner';

const type = CheckListBlobType.WORK_COMPLETE;

/** The checklists that the user must complete before the work can end. */
export function WorkCompleteChecklistScreen() {
  const { t } = useTranslation('commons');
  const { callback, isModal } = useRouteParams(ERoute.WORK_ORDER_COMPLETE_CHECKLIST);
  const [owners] = useState(() =>
    selectChecklistsByType(store.getState(), type).map(({ id }) => ({ type, checklistId: id })),
  );
  return (
    <ChecklistRunner owners={owners} getLabel={() => t('continue')} isModal={isModal} callback={callback} />
  );
}
