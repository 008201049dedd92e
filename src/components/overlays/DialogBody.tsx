import { ScrollView, type ScrollViewProps, StyleSheet } from 'react-native';

/** The part of a dialog that scrolls when the card is too low for it. A list inside shrinks and scrolls by itself. */
export const DialogBody = (props: ScrollViewProps) => (
  <ScrollView
    keyboardShouldPersistTaps="handled"
    {...props}
    style={styles.body}
    contentContainerStyle={styles.content}
  />
);

/** Labels and focus rings stand out beyond the content. What scrolls would cut them off without this room. */
const ROOM = 8;

const styles = StyleSheet.create({
  body: { flexGrow: 0, flexShrink: 1, margin: -ROOM },
  content: { flexShrink: 1, padding: ROOM },
});
