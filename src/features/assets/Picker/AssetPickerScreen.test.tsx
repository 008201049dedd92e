/*
 * Drives the asset picker in a browser page as a user would: a small form opens it, a row is
 * chosen and saved, and the test compares what the form received. The records form a chain, hall
 * above pump above motor, with the van outside of it, so the motor and the pump have a location
 * and the van has none. The form and the tests share two module variables, which openForm and the
 * form's render fill, so openForm has to come first in each test.
 */
import { NavigationContainer, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { type AssetPickerValue, FormInputs } from '~/components/form';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { RootAssetPicker } from '~/navigation/RootAssetPicker';
import { ERoute } from '~/schema';
import { startApp } from '~tests/app';
import { show } from '~tests/show';

const { AssetPicker } = FormInputs;
const Stack = createStackNavigator();

/**
 * The values given to onChange, newest last. Emptied by openForm, so that no test sees those of
 * another.
 */
let changes: AssetPickerValue[];
let setValue: (value: AssetPickerValue) => void;

function Form() {
  const [value, set] = useState<AssetPickerValue | undefined>(useRoute().params);
  // Hands the setter to the tests, which can then replace the value from outside without adding to
  // changes.
  setValue = set;
  const change = (value: AssetPickerValue) => {
    changes.push(value);
    set(value);
  };
  const asset = { isVisible: true, isEditable: true };
  return <AssetPicker value={value} onChange={change} validationRules={{ asset }} />;
}

async function openForm(first: AssetPickerValue, type: 'Handset' | 'Tablet' = 'Handset') {
  const app = await startApp({
    device: { type },
    records: {
      Asset: [
        { AssetId: 'hall', Title: 'Pump hall', Type: 'LOCATION' },
        { AssetId: 'pump', Title: 'Well pump', Type: 'ASSET', SuperiorAssetId: 'hall' },
        { AssetId: 'motor', Title: 'Motor', Type: 'ASSET', SuperiorAssetId: 'pump' },
        { AssetId: 'van', Title: 'Pump in the van', Type: 'ASSET' },
      ],
    },
  });
  onTestFinished(() => app.stop());
  changes = [];
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <SafeAreaProvider>
          <Stack.Navigator>
            <Stack.Screen name="Form" component={Form} initialParams={first} />
            <Stack.Screen name={ERoute.ASSET_PICKER_VIEW} component={RootAssetPicker} />
          </Stack.Navigator>
        </SafeAreaProvider>
      </NavigationContainer>
    </Provider>,
  );
}

/**
 * Takes the last match, because a stack can keep the earlier screen mounted below the current one
 * and a name may then occur twice.
 */
const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
/**
 * A row's accessible name is its title followed by its id, as in 'Well pump pump', hence the
 * doubled words in the tests.
 */
const choose = (name: string) => page.getByRole('radio', { name, exact: true }).click();
const expectText = (text: string) =>
  expect.element(page.getByText(text, { exact: true }).last()).toBeVisible();

test('an asset is chosen with the location in which it stands, and an untouched choice stays', async () => {
  await openForm({ assetId: 'motor' });
  // Only the motor was given. The hall is found by going up from the motor over the pump, and
  // showing it must not count as a change.
  await expectText('Pump hall');
  expect(changes).toEqual([]);

  await press('Select Asset');
  await press('Save selection');
  // Saving without a choice returns both values that the picker was opened with, so the location
  // found by the form comes along.
  await expect.poll(() => changes.at(-1)).toEqual({ assetId: 'motor', locationId: 'hall' });

  await press('Select Asset');
  await press('Hierarchy: Well pump');
  // Waits until the level of the pump is open, so that the next choice is made there and not in
  // the list before it.
  await expect.element(page.getByRole('button', { name: 'pump', exact: true })).toBeVisible();
  await choose('Well pump pump');
  await press('Save selection');
  await expect.poll(() => changes.at(-1)).toEqual({ assetId: 'pump', locationId: 'hall' });

  await press('Select Asset');
  await choose('Pump hall hall');
  await press('Save selection');
  // A location replaces the asset instead of joining it, so the earlier pump must be gone.
  await expect.poll(() => changes.at(-1)).toEqual({ assetId: undefined, locationId: 'hall' });
});

test('the choice stays when a tablet is turned', async () => {
  // Registered before the size changes, so the page returns to 390 by 844 even if the test fails.
  onTestFinished(() => page.viewport(390, 844));
  await page.viewport(1024, 768);
  await openForm({ assetId: 'motor' }, 'Tablet');
  await press('Select Asset');
  await choose('Pump in the van van');
  // Turning between choosing and saving is the point: if the new layout mounted the picker afresh,
  // the choice would be lost and the motor saved.
  await page.viewport(768, 1024);
  await press('Save selection');
  // The van has no superior asset and so no location; toEqual treats an undefined locationId like
  // an absent one.
  await expect.poll(() => changes.at(-1)).toEqual({ assetId: 'van' });
});

test('the newest value is shown, and only a missing asset brings a warning', async () => {
  await openForm({ assetId: 'gone' });
  const warning = page.getByText('Some assets could not be fully loaded due to missing data.');
  await expect.element(warning).toBeVisible();
  await expectText('gone');
  // Two values follow each other without a wait. The van has to win, and the hall of the first
  // value must not turn up afterwards.
  setValue({ locationId: 'hall' });
  setValue({ assetId: 'van' });
  await expectText('Pump in the van');
  await expect.element(warning).not.toBeInTheDocument();
  await expect.element(page.getByText('Pump hall')).not.toBeInTheDocument();
});
