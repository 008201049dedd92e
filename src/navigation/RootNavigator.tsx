/*
 * Chooses the root screens by the session in the store: the app and the order details for a user,
 * the login for a guest. Nothing is drawn until the start is done, though the hooks for the first
 * sync and unsent work already run. When the session changes, the navigator drops routes whose
 * screens are gone, so this component never has to navigate to the login itself.
 */
import { useSelector } from 'react-redux';
import { selectCurrentUser } from '~/core/models/app';
import { ERoute } from '~/schema';
import { AppNavigator } from './AppNavigator';
import { BusyMark } from './BusyMark';
import { createStackNavigator } from './createStackNavigator';
import { drawRootScreen } from './drawScreen';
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
  // The user must be an object even when nobody is signed in; it then has no keys.
  const isSignedIn = Object.keys(useSelector(selectCurrentUser)).length > 0;
  const isStarted = useStart();
  useFirstSync();
  useUnsentWork();
  // Stands after the hooks, since React needs the same ones in each draw.
  if (!isStarted) return null;
  return (
    <>
      <Stack.Navigator screenLayout={drawRootScreen}>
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
          <Stack.Group screenOptions={{ isFloating: true }}>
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
 * A function that returns the element, not a component, because a navigator accepts only screens,
 * groups and fragments as children.
 */
const draw = (name: ScreenName) => <Stack.Screen key={name} name={name} component={screens[name]} />;
