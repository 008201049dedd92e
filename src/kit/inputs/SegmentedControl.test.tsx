/*
 * Checks in a browser that a long title stays within its own tab.
 */
import { View } from 'react-native';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { SegmentedControl } from './SegmentedControl';

it('keeps long titles inside their segments', async () => {
  // Three tabs share a width of 210, so each has less than 70 for its title and padding.
  const items = ['Liste', 'Nomenclature', 'Carte'].map(title => ({ key: title, title }));
  show(
    <View style={{ width: 210 }}>
      <SegmentedControl items={items} />
    </View>,
  );
  const tab = page.getByRole('tab', { name: 'Nomenclature' });
  await expect.element(tab).toBeVisible();
  const title = tab.getByText('Nomenclature').element();
  expect(title.getBoundingClientRect().width).toBeLessThanOrEqual(tab.element().clientWidth);
});
