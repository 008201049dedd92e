/*
 * Renders a device as a row to press, with its serial number, its title and a hint of what the
 * press does. The row only reports the press, so the caller has to pass an `action` that fits its
 * own handler.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { Icon, Text } from '~/components';
import { FocusBar } from '~/components/FocusBar';
import { rowStyle } from '~/components/FramedList';
import { useTranslation } from '~/i18n';
import { getAssetTitle } from '~/models/assets/assetList';
import type { AssetRow } from '~/models/assets/assetRows';

interface DeviceRowProps {
  row: AssetRow;
  /** What a press does. By default it opens the device. */
  action?: 'add' | 'remove';
  /** The device is open beside the list. */
  focused?: boolean;
  /**
   * Blocks the press. In a row without an action it also hides the chevron, as nothing would open.
   */
  disabled?: boolean;
  onPress: () => void;
}

/** A device that can be installed. */
export function DeviceRow({ row, action, focused, disabled, onPress }: DeviceRowProps) {
  // The values of `action` double as keys in this namespace, so a new action needs a text there.
  const { t } = useTranslation('commons');
  return (
    <Pressable
      role="button"
      aria-current={focused || undefined}
      disabled={disabled}
      onPress={onPress}
      style={rowStyle}
    >
      {focused && <FocusBar />}
      <View style={styles.texts}>
        <Text color={action === 'remove' ? 'grey700' : 'black'}>{row.Asset.SerialNumber}</Text>
        <Text type="body2" color="grey700">
          {getAssetTitle(row)}
        </Text>
      </View>
      {action && (
        <Text type="caption" color={action === 'remove' ? 'error' : 'black'}>
          {t(action)}
        </Text>
      )}
      {!action && !disabled && <Icon name="chevron-right" />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  texts: { flex: 1 },
});
