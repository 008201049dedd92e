/*
 * Drives the filters of the inventory through a real navigator and store. The user has two
 * organisations with one storage location each, applies a choice and then clears it. The active
 * filters in the store are compared each time the modal has been closed.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { Text } from '~/components';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { FiltersModal } from './FiltersModal';

const Stack = createStackNavigator();
const List = () => <Text>List</Text>;

test('choosing another organisation clears the storage locations, and "Clear all" takes effect at once', async () => {
  const app = await startApp({
    user: { Email: 'ada@example.com', Organizations: ['north', 'south'] },
    records: {
      StorageLocation: ['north', 'south'].map(id => ({
        StorageLocationId: `${id}-van`,
        Title: `Van ${id}`,
        OrganizationId: id,
      })),
    },
  });
  onTestFinished(() => app.stop());
  // The modal only reads its sections from the store, so they have to be loaded before it opens.
  await app.store.dispatch.filters.getInventoryFilters();
  const getFilters = () => app.store.getState().filters.activeFilters.inventory.filters;
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen name="List" component={List} />
          <Stack.Screen name="FILTERS" component={FiltersModal} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  const press = (name: string) => page.getByRole('button', { name }).click();
  const choose = async (organization: string) => {
    await page.getByRole('combobox').click();
    await page.getByRole('option', { name: organization }).click();
  };

  // Once the list is visible the navigator is mounted, and `navigationRef` can be used.
  await expect.element(page.getByText('List').first()).toBeVisible();
  navigationRef.navigate('FILTERS', { type: 'inventory' });
  await choose('north');
  await page.getByRole('checkbox', { name: 'Van north' }).click();
  // This must drop 'Van north'. The 2 on the button below then stands for one organisation and one
  // location; a leftover would make it 3.
  await choose('south');
  await page.getByRole('checkbox', { name: 'Van south' }).click();
  await press('Apply filters (2)');
  expect(getFilters()).toEqual({ organizations: ['south'], storageLocations: ['south-van'] });

  navigationRef.navigate('FILTERS', { type: 'inventory' });
  await press('Clear all');
  // "Cancel" only closes the modal, so empty filters afterwards prove that "Clear all" didn't wait
  // for "Apply".
  await press('Cancel');
  expect(getFilters()).toEqual({});
});
