/*
 * Shows a row with a long text at its end in a phone-sized viewport and checks that the title
 * stays visible on one line, by measuring that it is lower than 30 pixels.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { FramedRow } from './FramedList';
import { Text } from './Text';

test('a long text at the end of a row leaves room for its title', async () => {
  await page.viewport(390, 844);
  const role = 'Responsible for the maintenance contract of the building and its heating';
  show(<FramedRow title="Petra Voss" right={<Text>{role}</Text>} onPress={() => undefined} />);
  const title = page.getByText('Petra Voss');
  await expect.element(title).toBeVisible();
  // One line.
  expect(title.element().getBoundingClientRect().height).toBeLessThan(30);
});
