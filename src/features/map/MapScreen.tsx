/*
 * Groups the orders by position, draws a pin for each group and shows the cards of the pressed
 * one. The view follows the user's position if it is known and otherwise the area of the first
 * orders. Moving the map or pressing a pin ends the following, and a button resumes it. Pins keep
 * changing with the orders, but the view is held apart from them so that it stays put.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button } from '~/components';
import { getArea } from '~/components/map/getArea';
import { usePosition } from '~/components/map/usePosition';
import { OrderCard } from '~/components/OrderCard/OrderCard';
import { theme } from '~/components/theme';
import { groupBy } from '~/core/helpers/lists';
import { openNavigation } from '~/core/helpers/maps';
import type { RootState } from '~/core/store';
import { MapView } from '~/device/map/MapView';
import { useTranslation } from '~/i18n';
import { selectWosaAssignments } from '~/models/orders/list/orderList';
import { openOrderBeside } from '~/models/orders/openOrderBeside';
import { useNavigation } from '~/routing/useNavigation';
import { MobileStatuses } from '~/schema';

/** Nobody has to go there any more. */
const HIDE_MARKER_STATUS: string[] = [MobileStatuses.FINISHED, MobileStatuses.REJECTED];

/** The zoom while the map follows the user. */
const ZOOM = 9;

/** Where the orders are. A press on a pin shows them below the map. Orders at one position share a pin. */
export function MapScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const assignments = useSelector(selectWosaAssignments);
  const isLoading = useSelector(({ orders }: RootState) => orders.isIncomplete);
  // Nobody is told that the app may not know the position, since the pins work all the same.
  const { position } = usePosition(true);
  const [isFollowing, setFollowing] = useState(true);
  const [pressed, setPressed] = useState('');
  // Two orders at 54.3 and 10.1 share the key "54.3,10.1", while the smallest difference makes a
  // second pin. Orders without coordinates, finished ones and rejected ones are left out.
  const places = useMemo(
    () =>
      groupBy(
        assignments.filter(
          ({ Order, Status }) => Order.Latitude && Order.Longitude && !HIDE_MARKER_STATUS.includes(Status),
        ),
        ({ Order }) => `${Order.Latitude},${Order.Longitude}`,
      ),
    [assignments],
  );
  const pins = useMemo(
    () =>
      Array.from(places, ([id, found]) => {
        // A single order outside the pool is enough to make a shared pin red.
        const isPool = found.every(({ Order }) => Order.IsPoolOrder);
        return {
          id,
          latitude: Number(found[0]?.Order.Latitude),
          longitude: Number(found[0]?.Order.Longitude),
          label: found.map(({ Order }) => Order.Title).join(', '),
          isSelected: id === pressed,
          color: theme.colors[isPool ? 'lightBlue500' : 'red500'],
        };
      }),
    [places, pressed],
  );
  // The map begins with all orders, and doesn't move when others come. It may be open before the first ones are loaded.
  const [first, setFirst] = useState(pins);
  // Setting state while rendering makes React render again at once, and the comparison ends this
  // after one round. Once loading is over and there is a pin, the first pins stay fixed. An empty
  // start still takes the next ones.
  if (first !== pins && (isLoading || !first.length)) setFirst(pins);
  // Tied to the first pins, so a later order or a press doesn't make a new area and start the
  // effect below.
  const start = useMemo(() => getArea(first), [first]);
  const [followed, setFollowed] = useState(start);
  useEffect(() => {
    // When the following has ended nothing is set, so the last view remains. A known position wins
    // over the area of the orders.
    if (isFollowing) setFollowed(position ? { center: position, zoom: ZOOM } : start);
  }, [isFollowing, position, start]);

  const stopFollowing = useCallback(() => setFollowing(false), []);
  // A press beside the pins comes without an id and closes the cards.
  const press = useCallback((pin = '') => {
    // A second press on the same pin lets go of it. Reading the held value here keeps the function
    // free of dependencies.
    setPressed(held => (pin === held ? '' : pin));
    if (pin) setFollowing(false);
  }, []);
  // Empty when nothing is pressed, since each key contains a comma, and also when the last order
  // of the pressed place has gone.
  const shown = places.get(pressed) ?? [];
  // The orders shown share one position, so the route to the first one serves them all.
  return (
    <View style={styles.screen}>
      <View style={styles.map}>
        <MapView view={followed} pins={pins} position={position} onPress={press} onMove={stopFollowing} />
        <View style={styles.buttons}>
          {!isFollowing && position && (
            <Button
              icon="my-location"
              aria-label={t('screens:Map.navHeader')}
              color="black"
              background="white"
              onPress={() => setFollowing(true)}
              style={styles.button}
            />
          )}
          {shown[0] && (
            <Button
              icon="navigation"
              aria-label={t('commons:route')}
              color="black"
              background="white"
              onPress={() => openNavigation(shown[0]?.OrderId ?? '')}
              style={styles.button}
            />
          )}
        </View>
      </View>
      {shown.length > 0 && (
        <ScrollView style={styles.cards} contentContainerStyle={styles.inner}>
          {shown.map(({ WorkOrderSchedulingAssignmentId: id = '' }) => (
            <OrderCard key={id} assignmentId={id} onPress={() => openOrderBeside(navigation, id)} />
          ))}
        </ScrollView>
      )}
    </View>
  );
}

/**
 * The cards take only the height they need, up to half the screen, so the map stays in view.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  map: { flex: 1, overflow: 'hidden' },
  buttons: { position: 'absolute', top: 12, right: 12, zIndex: 1000, gap: 10 },
  button: { width: 38, height: 38, paddingHorizontal: 0 },
  cards: { flexGrow: 0, maxHeight: '50%', backgroundColor: theme.colors.grey100 },
  inner: { gap: 8, padding: 10 },
});
