import { ScrollView, StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { AddressRowsCard } from '~/components/cards/AddressRowsCard';
import { FramedRow } from '~/components/FramedList';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { selectTool } from '../models/tools';
import { ToolHeaderCard } from './ToolHeaderCard';

/** One tool, and the way to its documents. */
export function ToolDetailsScreen() {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  const { id } = useRouteParams('TOOL_DETAILS');
  const toolData = useSelector((state: RootState) => selectTool(state, id));
  return (
    <ScrollView contentContainerStyle={styles.content}>
      <ToolHeaderCard {...toolData} />
      <AddressRowsCard screen="ToolDetails" {...toolData.Address} />
      <Card disablePadding disableChildrenPadding dir="column">
        <FramedRow
          title={t('ToolDetails.attachments')}
          onPress={() => navigate(ERoute.TOOL_ATTACHMENT_LIST, { toolData, move: ERoute.TOOL_DETAILS })}
        />
      </Card>
    </ScrollView>
  );
}

const styles = StyleSheet.create({ content: { gap: 10, padding: 10 } });
