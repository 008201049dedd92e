import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { AssetScreen } from './AssetScreen';

const Stack = createStackNavigator();

test.each([
  ['who may only look at assets can', { ASSET_BROWSER: 1, CREATE_TICKET: 2 }, false, 1],
  ['who may not create any can’t', { ASSET_BROWSER: 2, CREATE_TICKET: 1 }, false, 0],
  ['nobody can before the work on an order begins', { ASSET_BROWSER: 2, CREATE_TICKET: 2 }, true, 0],
])('raise a request on an asset: %s', async (_, levels, isLocked, buttons) => {
  const Permissions = Object.entries(levels).map(([Name, Level]) => ({ Name, Level }));
  const app = await startApp({
    user: { Email: 'ada@example.com', Roles: [{ RoleAssignmentId: 'reader' }] },
    records: {
      RoleAssignment: [{ RoleAssignmentId: 'reader', Type: 'MOBILE', Permissions }],
      TicketSettings: [{ TicketSettingsId: 'new' }],
      Asset: [{ AssetId: 'pump', Title: 'Pump' }],
    },
  });
  onTestFinished(() => app.stop());
  const { dispatch } = app.store;
  await Promise.all([
    dispatch.roleAssignment.getRoleAssignment(),
    dispatch.ticketSettings.getTicketSettings(),
  ]);
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen
            name="ASSETS"
            component={AssetScreen}
            initialParams={{ assetId: 'pump', isAssetBrowser: !isLocked, isLocked }}
          />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  await expect.element(page.getByRole('button', { name: 'Cancel' })).toBeVisible();
  expect(page.getByRole('button', { name: 'Add' }).elements()).toHaveLength(buttons);
});
