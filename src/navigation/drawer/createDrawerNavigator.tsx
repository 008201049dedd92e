/*
 * Joins React Navigation's drawer router to the app's own menu. The router's state holds both the
 * chosen destination and whether the menu is open, so nothing is kept here. Only the chosen
 * destination is rendered, and what the user does in the menu goes back to the router as actions,
 * whose new state renders this again.
 */
import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type DrawerActionHelpers,
  type DrawerNavigationState,
  DrawerRouter,
  type DrawerRouterOptions,
  type ParamListBase,
  useNavigationBuilder,
} from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { Drawer } from './Drawer';
import { DrawerContent } from './DrawerContent';

type State = DrawerNavigationState<ParamListBase>;
type None = Record<never, never>;

/** Creates a navigator with a menu that slides in over the screens. A destination is reset when the user leaves it. */
export const createDrawerNavigator = createNavigatorFactory(DrawerNavigator);

function DrawerNavigator(
  props: DefaultNavigatorOptions<ParamListBase, undefined, State, None, None, unknown>,
) {
  const { state, navigation, descriptors, render } = useNavigationBuilder<
    State,
    DrawerRouterOptions,
    DrawerActionHelpers<ParamListBase>,
    None,
    None
  >(DrawerRouter, props);
  const chosen = state.routes[state.index];
  if (!chosen) return null;
  // The router puts a `drawer` entry in its history while the menu differs from its default
  // status, which is closed here.
  const isOpen = state.history.some(({ type }) => type === 'drawer');
  // The key changes with the destination, so React unmounts the old one and its state is lost.
  return render(
    <>
      <View key={chosen.key} style={styles.destination}>
        {descriptors[chosen.key]?.render()}
      </View>
      {isOpen && (
        <Drawer onClose={navigation.closeDrawer}>
          <DrawerContent
            current={chosen.name}
            onChoose={name => {
              // Two separate actions: the first takes the menu out of the history, the second
              // changes the destination.
              navigation.closeDrawer();
              navigation.jumpTo(name);
            }}
            onClose={navigation.closeDrawer}
          />
        </Drawer>
      )}
    </>,
  );
}

const styles = StyleSheet.create({ destination: { flex: 1 } });
