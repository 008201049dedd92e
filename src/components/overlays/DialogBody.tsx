import { ScrollView, type ScrollViewProps, StyleSheet } from 'react-native';

/** The part of a dialog that scrolls if it is higher than the card. A list inside scrolls by itself. */
export const DialogBody = (props: ScrollViewProps) => (
  <ScrollView
    keyboardShouldPersistTaps="handled"
    {...props}
    style={styles.body}
    contentContainerStyle={styles.content}
  />
);

/** Labels and focus rings reach beyond the content. Without this margin the scroll view would cut them off. */
const ROOM = 8;

const styles = StyleSheet.create({
  body: { flexGrow: 0, flexShrink: 1, margin: -ROOM },
  content: { flexShrink: 1, padding: ROOM },
});
