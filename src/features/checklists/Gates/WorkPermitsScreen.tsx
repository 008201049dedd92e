import { useState } from 'react';
import { store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectUnfinishedWorkOrderTaskPermitIds } from '~/models/checklists/checklistData';
import { useRouteParams } from '~/routing/useRouteParams';
import { CheckListBlobType, ERoute } from '~/schema';
import { ChecklistRunner } from './ChecklistRunner';

/** The permits that the user must give before the work can begin. */
export function WorkPermitsScreen() {
  const { t } = useTranslation('commons');
  const { callback, isModal } = useRouteParams(ERoute.WORK_ORDER_PERMITS);
  // A permit that was just given stays in the list, so that the user can go back to it.
  const [owners] = useState(() =>
    selectUnfinishedWorkOrderTaskPermitIds(store.getState()).map(checklistId => ({
      type: CheckListBlobType.WORK_PERMIT,
      checklistId,
    })),
  );
  return (
    <ChecklistRunner
      owners={owners}
      getLabel={isLast => t(isLast ? 'complete' : 'confirm')}
      isModal={isModal}
      callback={callback}
    />
  );
}
