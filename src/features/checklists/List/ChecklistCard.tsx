import { useNavigationState } from '@react-navigation/native';
import { Card, ProgressBar } from '~/components';
import { useTranslation } from '~/i18n';
import type { ListedChecklist } from '~/models/checklists/listed';
import { findShownSections, getSectionStatus, isDone } from '~/models/checklists/rules';
import type { ChecklistOwner } from '~/models/checklists/storeAnswers';
import { isSame } from '~/routing/isSame';
import { ERoute } from '~/schema';
import { getProgressBarColor } from '../ChecklistBody';

/** A checklist in a list, with its progress. */
export function ChecklistCard({ entry, onPress }: { entry: ListedChecklist; onPress: () => void }) {
  const { owner, checklist, answers } = entry;
  const { t } = useTranslation();
  const isOpen = useNavigationState(({ routes, index }) => {
    const { name, params } = routes[index] ?? {};
    const opened = (params as { owner?: ChecklistOwner } | undefined)?.owner;
    return name === ERoute.CHECKLIST_FORM && isSame({ ...opened }, { ...owner });
  });
  const sections = findShownSections(checklist, answers);
  const done = sections.map(section => getSectionStatus(section, answers)).filter(isDone);
  return (
    <Card
      type="navigation"
      title={checklist.title}
      titleProps={wrapping}
      icon="rule"
      iconColor="grey700"
      dir="column"
      focused={isOpen}
      onPress={onPress}
    >
      <ProgressBar
        current={done.length}
        total={sections.length}
        color={getProgressBarColor(done)}
        label={t('screens:Checklist.progress', { current: done.length, total: sections.length })}
      />
    </Card>
  );
}

const wrapping = { numberOfLines: 2 };
