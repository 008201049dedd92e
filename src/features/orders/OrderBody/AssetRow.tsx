/*
 * Lays out an icon beside one or two lines of text in a card that can be pressed as a whole. It
 * keeps no state: the caller decides whether it is marked and what a press does.
 */
import { StyleSheet } from 'react-native';
import { Card, Column, Icon, Text } from '~/components';
import type { IconName } from '~/headless/Glyph';

interface AssetRowProps {
  icon: IconName;
  title: string;
  /**
   * An empty one leaves out the second line.
   */
  subtitle: string;
  isFocused: boolean;
  onPress: () => void;
  testID?: string;
}

/** A row for an asset or a location. */
export const AssetRow = ({
  icon,
  title,
  subtitle,
  isFocused,
  onPress,
  testID = 'containerId',
}: AssetRowProps) => (
  <Card type="navigation" focused={isFocused} onPress={onPress} testID={testID}>
    <Icon name={icon} size={20} testID="iconId" style={styles.icon} />
    <Column style={styles.text}>
      <Text type="body2" color="primary" testID="titleId">
        {title}
      </Text>
      {!!subtitle && (
        <Text type="caption" color="grey700" testID="subtitleId">
          {subtitle}
        </Text>
      )}
    </Column>
  </Card>
);

/**
 * The text takes the width that the icon leaves.
 */
const styles = StyleSheet.create({ icon: { marginRight: 10 }, text: { flex: 1 } });
