import { StyleSheet, View } from 'react-native';

interface TouchTargetProps {
  /** Points beyond each edge; without it the area is as large as the control, and 48 by 48 at least. */
  reach?: number;
}

/**
 * Put first into a control that looks smaller than a gloved finger, it lets more than the visible part react. It lies over
 * what stands before the control: leave small controls a gap.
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
