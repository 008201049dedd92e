/*
 * Draws a switch that keeps no state: `value` decides how it looks, and a press only reports the
 * opposite value to the caller.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { getPlatform } from '~/device/launch';
import { ownColour } from '~/headless/ownColour';
import { TouchTarget } from '~/headless/TouchTarget';
import { Row } from './Stack';
import { Text } from './Text';
import { setTestID } from './testIds';
import { theme } from './theme';

interface SwitchProps {
  /**
   * While this is undefined the switch looks off, but a press does nothing, so an unknown value
   * isn't taken for `false` and turned on.
   */
  value?: boolean;
  onChange: (value: boolean) => void;
  disabled?: boolean;
  /**
   * Also the accessible name of the switch. The visible text itself has no press handler.
   */
  label?: string;
  buttonId?: string;
  labelId?: string;
}

export function Switch({ value, onChange, disabled = false, label, buttonId, labelId }: SwitchProps) {
  // Disabled wins over the value, so only the side of the thumb then tells on from off.
  const color = disabled ? 'grey300' : value ? 'main' : 'grey500';
  return (
    <Row>
      <Pressable
        role="switch"
        {...ownColour}
        {...setTestID(buttonId)}
        aria-label={label}
        aria-checked={!!value}
        disabled={disabled}
        onPress={() => value !== undefined && onChange(!value)}
        style={[
          styles.track,
          {
            justifyContent: value ? 'flex-end' : 'flex-start',
            borderRadius: getPlatform() === 'windows' ? 8 : 20,
            backgroundColor: theme.colors[color],
          },
        ]}
      >
        <TouchTarget />
        <View style={styles.thumb} />
      </Pressable>
      {!!label && (
        <Text type="caption" {...setTestID(labelId)} style={styles.label}>
          {label}
        </Text>
      )}
    </Row>
  );
}

/**
 * The thumb of 10 fills the track's height of 14 less 2 of padding on both sides, and has 22 - 4 -
 * 10 = 8 to move.
 */
const styles = StyleSheet.create({
  /** Above the label, so that the label doesn't take presses from the switch's touch target. */
  track: { zIndex: 1, flexDirection: 'row', width: 22, height: 14, padding: 2 },
  thumb: { width: 10, height: 10, borderRadius: 5, backgroundColor: theme.colors.white },
  label: { marginLeft: 7, marginBottom: 2 },
});
