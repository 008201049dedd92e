import { StyleSheet, View } from 'react-native';
import { ownColour } from '~/headless/ownColour';
import { theme } from './theme';

/** A bar along the left edge of a card or row whose details are open beside the list. */
export const FocusBar = ({ isRound = false }: { isRound?: boolean }) => (
  <View {...ownColour} style={[styles.bar, isRound && styles.round]} />
);

const styles = StyleSheet.create({
  bar: { position: 'absolute', top: 0, bottom: 0, left: 0, width: 4, backgroundColor: theme.colors.main },
  round: { borderTopLeftRadius: 4, borderBottomLeftRadius: 4 },
});
