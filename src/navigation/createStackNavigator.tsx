import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type ParamListBase,
  type StackNavigationState,
  StackRouter,
  useNavigationBuilder,
} from '@react-navigation/native';
import { type ReactNode, useRef } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { theme } from '~/components/theme';
import { useCovered } from '~/device/focus/dialogFocus';
import { ScreenOverlays } from '~/headless/overlays/Portal';

interface StackOptions {
  /**
   * The screen below stays visible. So the one on top must take the focus with `useDialogFocus`: in Safari, a covered field
   * that keeps it would still get what is typed.
   */
  isFloating?: boolean;
}

type StackNavigatorProps = DefaultNavigatorOptions<
  ParamListBase,
  string | undefined,
  StackNavigationState<ParamListBase>,
  StackOptions,
  Record<string, never>,
  unknown
>;

/** Creates a stack whose screens fill its whole area. Only the one on top can be used. */
export const createStackNavigator = createNavigatorFactory(StackNavigator);

function StackNavigator(props: StackNavigatorProps) {
  const { state, descriptors, render } = useNavigationBuilder(StackRouter, props);
  const isFloating = (key: string) => Boolean(descriptors[key]?.options.isFloating);
  const lowestVisible = state.routes.findLastIndex(({ key }) => !isFloating(key));
  return render(
    <View style={styles.stack}>
      {state.routes.map(({ key }, index) => (
        <Screen
          key={key}
          isOnTop={index === state.index}
          style={[!isFloating(key) && styles.opaque, index < lowestVisible && styles.hidden]}
        >
          {descriptors[key]?.render()}
        </Screen>
      ))}
    </View>,
  );
}

interface ScreenProps {
  isOnTop: boolean;
  style: ViewProps['style'];
  children: ReactNode;
}

/** A screen keeps its state while others cover it. Its dialogs and menus are drawn elsewhere, and hide meanwhile. */
function Screen({ isOnTop, style, children }: ScreenProps) {
  const ref = useRef<View>(null);
  useCovered(ref, !isOnTop);
  return (
    <View ref={ref} style={[styles.screen, style]}>
      <ScreenOverlays isShown={isOnTop}>{children}</ScreenOverlays>
    </View>
  );
}

const styles = StyleSheet.create({
  stack: { flex: 1 },
  screen: StyleSheet.absoluteFill,
  opaque: { backgroundColor: theme.colors.grey100 },
  // With `visibility: hidden`, Safari would still type into a covered field, and a covered list would lose its place when a
  // tablet is turned.
  hidden: { display: 'none' },
});
