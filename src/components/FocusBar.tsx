import { StyleSheet, View } from 'react-native';
import { theme } from './theme';

/** Along the left edge of what the detail pane shows. */
export const FocusBar = ({ isRound = false }: { isRound?: boolean }) => (
  <View style={[styles.bar, isRound && styles.round]} />
);

const styles = StyleSheet.create({
  bar: { position: 'absolute', top: 0, bottom: 0, left: 0, width: 4, backgroundColor: theme.colors.main },
  round: { borderTopLeftRadius: 4, borderBottomLeftRadius: 4 },
});
