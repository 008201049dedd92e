import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ActionFooter } from '~/components/ActionFooter';
import { useNavigation } from '~/components/navigation/useNavigation';
import type { RootState } from '~/core/store';
import { selectOrder } from '~/models/orders';
import { DescriptionCard } from '../OrderBody/DescriptionCard';

/** The description of the selected order, however long. */
export function OrderDescriptionScreen() {
  const { goBack } = useNavigation();
  const description = useSelector((state: RootState) => selectOrder(state).Description);
  return (
    <View style={styles.screen}>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.content}>
        <DescriptionCard description={description} disabled />
      </ScrollView>
      <ActionFooter onCancel={goBack} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  /** Ends above the footer. */
  scroll: { marginBottom: 60 },
  content: { padding: 10 },
});
