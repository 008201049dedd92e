import { StyleSheet, View } from 'react-native';

interface TouchTargetProps {
  /** Points beyond each edge of the control. By default the area is at least 48 by 48 points. */
  reach?: number;
}

/**
 * Makes a small control easy to press with gloves: the first child of a pressable, it also takes presses around the
 * visible part. Leave a gap between small controls, or their areas overlap.
 */
export const TouchTarget = ({ reach }: TouchTargetProps) => (
  <View
    style={
      reach
        ? { position: 'absolute', top: -reach, right: -reach, bottom: -reach, left: -reach }
        : styles.target
    }
  />
);

const styles = StyleSheet.create({
  target: {
    position: 'absolute',
    top: '50%',
    left: '50%',
    width: '100%',
    height: '100%',
    minWidth: 48,
    minHeight: 48,
    transform: [{ translateX: '-50%' }, { translateY: '-50%' }],
  },
});
