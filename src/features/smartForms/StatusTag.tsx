/*
 * Turns a status into a coloured tag with a translated label, by way of one table.
 */
import { useTranslation } from '~/i18n';
import { Tag } from '~/kit';
import type { SmartFormStates } from '~/schema';

/**
 * The type check demands an entry for each known status, so a new one in the schema fails to
 * compile until it has a look here. OPEN names no colours and leaves them to the tag.
 */
const looks = {
  COMPLETED: { label: 'SmartForm.status.completed', color: 'white', background: 'primary' },
  DONE: { label: 'SmartForm.status.done', color: 'white', background: 'primary' },
  COMPLETED_WITH_ERRORS: {
    label: 'SmartForm.status.completedWithErrors',
    color: 'white',
    background: 'error',
  },
  FAILED: { label: 'SmartForm.status.failed', color: 'white', background: 'error' },
  IN_PROGRESS: { label: 'SmartForm.status.inProgress', color: 'white', background: 'warning' },
  OPEN: { label: 'SmartForm.status.open' },
} as const satisfies { [Status in SmartFormStates]: object };

/** The status of a form or of one of its sections. */
export function StatusTag({ status }: { status: SmartFormStates }) {
  const { t } = useTranslation('screens');
  // The cloud may know more statuses.
  const { label, ...colors } = looks[status] ?? looks.OPEN;
  return <Tag {...colors}>{t(label)}</Tag>;
}
