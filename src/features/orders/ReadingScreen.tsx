/*
 * Lets its children scroll while the footer stays outside the scroll view, so the way back remains
 * in reach however long the text is. The padding belongs to the content and scrolls with it.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ActionFooter } from '~/components/ActionFooter';
import { useNavigation } from '~/routing/useNavigation';

/** A scrollable screen for long texts, with a button to go back. */
export function ReadingScreen({ children }: { children: ReactNode }) {
  const { goBack } = useNavigation();
  return (
    <View style={styles.screen}>
      <ScrollView contentContainerStyle={styles.content}>{children}</ScrollView>
      <ActionFooter onCancel={goBack} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { padding: 10 },
});
