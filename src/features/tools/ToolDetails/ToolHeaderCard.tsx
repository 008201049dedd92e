import { StyleSheet, View } from 'react-native';
import { Card, Text } from '~/components';
import { FieldRow } from '~/components/FieldRow';
import { generateKey, getTranslationByDescription } from '~/core/labels';
import { useTranslation } from '~/i18n';
import type { ToolEntry } from '../models/tools';
import { RoundPicture } from '../RoundPicture';

/** The id, description and tags of the tool. */
export function ToolHeaderCard({ Tool = {}, Avatar }: Partial<ToolEntry>) {
  const { t } = useTranslation('screens');
  return (
    <Card dir="column">
      {!!Avatar && (
        <View style={styles.picture}>
          <RoundPicture source={Avatar} size={96} />
        </View>
      )}
      <Text type="h6" align="center" role="heading" style={styles.title}>
        {getTranslationByDescription(Tool.Title)}
      </Text>
      <FieldRow field={`${t('ToolDetails.id')}:`} value={generateKey(Tool.ExternalId || Tool.ToolId)} />
      <FieldRow field={`${t('ToolDetails.tags')}:`} value={Tool.Tags ?? []} />
      <FieldRow
        field={`${t('ToolDetails.description')}:`}
        value={getTranslationByDescription(Tool.Descriptions)}
      />
    </Card>
  );
}

const styles = StyleSheet.create({ picture: { alignItems: 'center' }, title: { marginVertical: 10 } });
