/*
 * Draws a list in which one of three rows throws, and checks that the failure stays within that
 * row and is logged with its name. The bare import of `PartBoundary` is needed for its side
 * effect: loading it registers the boundary for rows.
 */
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { List } from '~/headless/List';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { Text } from '.';
import './PartBoundary';

test('a row that fails leaves the others, and the log names its record', async () => {
  const { device, store, stop } = await startApp();
  // Registered before anything is drawn, so that the app stops even if an expectation fails.
  onTestFinished(stop);
  const renderItem = ({ item }: { item: string }) => {
    if (item === 'valve') throw new Error('No title.');
    return <Text>{item}</Text>;
  };
  show(
    <Provider store={store}>
      <List data={['pump', 'valve', 'hose']} keyExtractor={id => id} renderItem={renderItem} />
    </Provider>,
  );
  await expect.element(page.getByText("This can't be shown.")).toBeVisible();
  await expect.element(page.getByText('pump')).toBeVisible();
  await expect.element(page.getByText('hose')).toBeVisible();
  expect(device.errors.join()).toContain('Cannot draw the row valve: No title.');
});
