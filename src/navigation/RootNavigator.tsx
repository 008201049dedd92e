import { useIsFocused } from '@react-navigation/native';
import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { RootLoadingIndicator } from '~/components/RootLoadingIndicator';
import { selectCurrentUser } from '~/core/models/app';
import { store } from '~/core/store';
import { ScreenOverlays } from '~/headless/overlays/Portal';
import { ERoute } from '~/schema';
import { AppNavigator } from './AppNavigator';
import { AuthStack } from './login/AuthStack';
import { OrderDetailsStack } from './OrderDetailsStack';
import { screens } from './screens';
import { useFirstSync } from './useFirstSync';

const Stack = createStackNavigator();

/** These lie over the screen that opened them, which stays in sight. */
const floating = [
  ERoute.ATTACHMENT_SELECTION_POPOVER,
  ERoute.ORDER_EDIT_MODAL,
  ERoute.CAMERA,
  ERoute.TASK_ADD_MODAL,
  ERoute.FILTERS,
];
const floatingOptions: StackNavigationOptions = {
  presentation: 'transparentModal',
  cardOverlayEnabled: false,
  cardStyle: { flex: 1, backgroundColor: 'transparent' },
};

/** The login or the app, by whether somebody is signed in. */
export function RootNavigator() {
  const isSignedIn = Object.keys(useSelector(selectCurrentUser)).length > 0;
  const isSyncing = useFirstSync();
  const hasError = useSelector(store.select.appError.selectHasError);
  return (
    <>
      <Stack.Navigator
        screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}
        screenLayout={({ children }) => <RootScreen>{children}</RootScreen>}
      >
        {isSignedIn ? (
          <>
            <Stack.Screen name={ERoute.APP_STACK} component={AppNavigator} />
            <Stack.Screen name={ERoute.ORDERS_DETAILS_STACK} component={OrderDetailsStack} />
          </>
        ) : (
          <Stack.Screen name={ERoute.AUTH_STACK} component={AuthStack} />
        )}
        {draw(ERoute.DEV_SETTINGS)}
        <Stack.Group screenOptions={floatingOptions}>{floating.map(draw)}</Stack.Group>
      </Stack.Navigator>
      {isSyncing && !hasError && <RootLoadingIndicator />}
    </>
  );
}

/** What a screen has opened hides under the next one, also under one that leaves the screen itself in sight. */
const RootScreen = ({ children }: { children: ReactNode }) => (
  <ScreenOverlays isShown={useIsFocused()}>{children}</ScreenOverlays>
);

function draw(name: ERoute) {
  const component = screens[name];
  return component && <Stack.Screen key={name} name={name} component={component} />;
}
