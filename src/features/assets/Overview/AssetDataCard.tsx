import { StyleSheet, View } from 'react-native';
import { Button, Card, Text } from '~/components';
import type { IconName } from '~/headless/Glyph';
import { useTranslation } from '~/i18n';

interface AssetDataCardProps {
  title: string;
  icon: IconName;
  /** Rows without a value are left out. */
  rows: { key: string; label: string; value: string }[];
  /** Without this the card has no button to edit the data. */
  onEdit?: () => void;
}

/** Values of an asset with their labels. */
export function AssetDataCard({ title, icon, rows, onEdit }: AssetDataCardProps) {
  const { t } = useTranslation('commons');
  return (
    <Card
      dir="column"
      title={title}
      icon={icon}
      Right={
        onEdit && (
          <Button
            type="text"
            icon="pencil"
            color="main"
            label={t('edit')}
            aria-label={`${t('edit')} ${title}`}
            onPress={onEdit}
          />
        )
      }
      testID="asset-data-card-container"
    >
      <View style={styles.rows}>
        {rows
          .filter(({ value }) => value)
          .map(({ key, label, value }) => (
            <View key={key} style={styles.row} testID={key}>
              <Text type="caption" color="grey500" style={styles.label}>
                {label}:
              </Text>
              <Text type="body2" style={styles.value}>
                {value}
              </Text>
            </View>
          ))}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  rows: { gap: 4 },
  row: { flexDirection: 'row', alignItems: 'baseline', gap: 6 },
  /** A long value doesn't break its words. */
  label: { flexShrink: 0, maxWidth: '50%' },
  value: { flexShrink: 1 },
});
