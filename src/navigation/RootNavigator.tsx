import { useIsFocused } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { selectCurrentUser } from '~/core/models/app';
import { ScreenOverlays } from '~/headless/overlays/Portal';
import { ERoute } from '~/schema';
import { AppNavigator } from './AppNavigator';
import { BusyMark } from './BusyMark';
import { drawRootScreen } from './drawScreen';
import { floatingOptions } from './floatingOptions';
import { AuthStack } from './login/AuthStack';
import { TokenRenewal } from './login/TokenRenewal';
import { OrderDetailsStack } from './OrderDetailsStack';
import { RootAssetPicker } from './RootAssetPicker';
import { type ScreenName, screens } from './screens';
import './untilInLists';
import { useFirstSync } from './useFirstSync';
import { useStart } from './useStart';
import { useUnsentWork } from './useUnsentWork';

const Stack = createStackNavigator();

/** Screens that open on top of another one, which stays visible. */
const floating = [
  ERoute.ATTACHMENT_SELECTION_POPOVER,
  ERoute.ORDER_EDIT_MODAL,
  ERoute.CAMERA,
  ERoute.TASK_ADD_MODAL,
  ERoute.FILTERS,
];

/** Shows the login, or the app for signed-in users. */
export function RootNavigator() {
  const isSignedIn = Object.keys(useSelector(selectCurrentUser)).length > 0;
  const isStarted = useStart();
  useFirstSync();
  useUnsentWork();
  if (!isStarted) return null;
  return (
    <>
      <Stack.Navigator
        screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}
        screenLayout={props => <RootScreen>{drawRootScreen(props)}</RootScreen>}
      >
        {isSignedIn ? (
          <>
            <Stack.Screen name={ERoute.APP_STACK} component={AppNavigator} />
            <Stack.Screen name={ERoute.ORDERS_DETAILS_STACK} component={OrderDetailsStack} />
          </>
        ) : (
          <Stack.Screen name={ERoute.AUTH_STACK} component={AuthStack} />
        )}
        {/* The cloud can end the session while one of these is open. The other key then closes it. */}
        <Stack.Group navigationKey={isSignedIn ? 'user' : 'guest'}>
          {draw(ERoute.DEV_SETTINGS)}
          <Stack.Group screenOptions={floatingOptions}>
            {floating.map(draw)}
            <Stack.Screen name={ERoute.ASSET_PICKER_VIEW} component={RootAssetPicker} />
          </Stack.Group>
        </Stack.Group>
      </Stack.Navigator>
      {isSignedIn && <TokenRenewal />}
      <BusyMark />
    </>
  );
}

/**
 * Dialogs and menus of a screen are hidden while another screen is on top, even if that one leaves the screen visible.
 */
const RootScreen = ({ children }: { children: ReactNode }) => (
  <ScreenOverlays isShown={useIsFocused()}>{children}</ScreenOverlays>
);

const draw = (name: ScreenName) => <Stack.Screen key={name} name={name} component={screens[name]} />;
