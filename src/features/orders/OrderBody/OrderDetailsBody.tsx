import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { type DetailsCard, detailsCards } from '../rules/places';

interface OrderDetailsBodyProps {
  /** Before the work begins the order can only be looked at. */
  isLocked: boolean;
  /** Lies over the cards, at the bottom. */
  children?: ReactNode;
}

/** All there is about the selected order, each kind of it on a card. */
export function OrderDetailsBody({ isLocked, children }: OrderDetailsBodyProps) {
  const assignmentId = useSelector((state: RootState) => state.workOrderSchedulingAssignment.selectedId);
  return (
    <View style={styles.body}>
      <ScrollView key={assignmentId} contentContainerStyle={styles.cards}>
        {detailsCards.get().map((card, place) => (
          <CardIfShown key={place.toString()} {...card} isLocked={isLocked} />
        ))}
      </ScrollView>
      {children}
    </View>
  );
}

function CardIfShown({ isShown, Card, isLocked }: DetailsCard & { isLocked: boolean }) {
  return useSelector(isShown) && <Card isLocked={isLocked} />;
}

const styles = StyleSheet.create({
  body: { flex: 1 },
  /** The last card can be scrolled clear of the footer and the plus button. */
  cards: { gap: 8, padding: 10, paddingBottom: 120 },
});
