/*
 * Shows a navigation card that counts the finished checklists and opens their list.
 */
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectChecklists } from '~/models/checklists/listed';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

/** How many of the order's checklists are finished. A press lists them. */
export function ChecklistsCard() {
  const { t } = useTranslation('cards');
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.CHECKLIST);
  // No asset is passed here, unlike in the list of a single asset, so the count isn't narrowed to
  // one.
  const listed = useSelector((state: RootState) => selectChecklists(state));
  // With three listed and two of them done, the subtitle gets `done` 2 and `value` 3.
  const done = listed.filter(({ isDone }) => isDone).length;
  return (
    <Card
      type="navigation"
      title={t('checklists.title')}
      subtitle={t('checklists.checked', { done, value: listed.length })}
      icon="rule"
      iconColor="grey500"
      focused={isOpen}
      onPress={() => jumpOnStack(ERoute.CHECKLIST)}
    />
  );
}
