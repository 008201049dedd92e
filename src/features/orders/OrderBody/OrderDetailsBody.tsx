import { memo, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FLOAT_ROOM } from '~/components';
import { CardBoundary } from '~/components/PartBoundary';
import { type RootState, store } from '~/core/store';
import { getHeightBelow } from '~/device/scrollPlace';
import { useIsPictured } from '~/hooks/useIsPictured';
import { type DetailsCard, detailsCards } from '../rules/places';

interface OrderDetailsBodyProps {
  /** Set before the work has begun. The order can then only be read. */
  isLocked: boolean;
  /** Floats over the cards. */
  children?: ReactNode;
}

/** The cards with all details of the selected order. */
export function OrderDetailsBody({ isLocked, children }: OrderDetailsBodyProps) {
  const assignmentId = useSelector((state: RootState) => state.workOrderSchedulingAssignment.selectedId);
  return (
    <View style={styles.body}>
      <Cards key={assignmentId} isLocked={isLocked} />
      {children}
    </View>
  );
}

/** So many places for cards are drawn at first. */
const FIRST = 6;

/** An order shows as soon as its cards fill the screen. Those below follow right after that. */
const Cards = memo(({ isLocked }: { isLocked: boolean }) => {
  const list = useRef<ScrollView>(null);
  const cards = detailsCards.get();
  const isPictured = useIsPictured();
  const [first, setFirst] = useState(FIRST);
  // During work all are drawn at once: a status change must find the completion checks of all cards.
  const count = isLocked && !isPictured ? first : cards.length;
  useLayoutEffect(() => {
    if (count < cards.length && getHeightBelow(list.current) < FLOAT_ROOM) setFirst(count + 1);
  });
  return (
    <ScrollView ref={list} contentContainerStyle={styles.cards}>
      {cards.slice(0, count).map((card, place) => (
        <CardBoundary
          key={place.toString()}
          getName={() => `a card of the order ${store.getState().orders.selectedId}`}
        >
          <CardIfShown {...card} isLocked={isLocked} />
        </CardBoundary>
      ))}
    </ScrollView>
  );
});

/** Drawn again only if something has changed that the card follows, not with the screen around it. */
const CardIfShown = memo(({ isShown, Card, isLocked }: DetailsCard & { isLocked: boolean }) => {
  // Cards write dates in the user's formats, which the office can change.
  useSelector(({ app }: RootState) => app.user.Settings);
  return useSelector(isShown) && <Card isLocked={isLocked} />;
});

const styles = StyleSheet.create({
  body: { flex: 1 },
  cards: { gap: 8, padding: 10, paddingBottom: FLOAT_ROOM },
});
