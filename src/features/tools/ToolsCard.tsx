/*
 * Draws the card from the number of planned tools in the store, and a press opens their list. It
 * loads nothing itself: `getTools` has to fill the store.
 */
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { CardSkeleton } from '~/components/Skeleton';
import { useTranslation } from '~/i18n';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { selectTotalTools } from './models/tools';

/** How many tools the order plans. A press lists them. */
export function ToolsCard() {
  const { t } = useTranslation('cards');
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.TOOL_LIST);
  const total = useSelector(selectTotalTools);
  // Zero is taken for not loaded yet. Below this line `total` is at least 1, so only the texts for
  // one and for several are needed.
  if (!total) return <CardSkeleton />;
  return (
    <Card
      type="navigation"
      title={t('tool.title')}
      subtitle={t(total === 1 ? 'tool.tool_singular' : 'tool.tool_plural', { total })}
      icon="tools"
      focused={isOpen}
      onPress={() => jumpOnStack(ERoute.TOOL_LIST)}
    />
  );
}
