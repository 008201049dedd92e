/*
 * Renders the list in a browser against a started app with a simulated cloud, and follows the link
 * from a form's card to its asset. The order gets its asset entry only after the start, so it has
 * to be synced and the forms loaded before anything is shown.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { SmartFormListScreen } from './SmartFormListScreen';

const Stack = createStackNavigator();

test('the asset of a form opens as an entry of the order’s list, which can be confirmed', async () => {
  const app = await startWithOrder({
    SmartForm: [{ SmartFormId: 'TIGHT' }],
    Asset: [{ AssetId: 'valve', Title: 'Gate valve' }],
  });
  onTestFinished(() => app.stop());
  const { cloud } = app.device;
  const AssetList = [{ AssetListId: 'entry-1', AssetId: 'valve', SmartFormIds: ['TIGHT'] }];
  // The other fields of the order are copied, so that only its AssetList differs.
  cloud.records.put('WorkOrder', { ...cloud.records.get('WorkOrder', 'pump'), AssetList });
  await app.sync();
  await app.store.dispatch.smartForm.getOrderSmartForm();
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name={ERoute.SMARTFROM_LIST} component={SmartFormListScreen} />
          <Stack.Screen name={ERoute.ASSETS}>{() => null}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  await page.getByRole('link', { name: /valve/ }).click();
  // The route changes some time after the click, hence the polling. Both ids matter: one names the
  // asset, the other its entry in the order. Further parameters are ignored by the match.
  await expect
    .poll(() => navigationRef.getCurrentRoute()?.params)
    .toMatchObject({ assetId: 'valve', assetListItemId: 'entry-1' });
});
