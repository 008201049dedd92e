/*
 * Checks in a browser that loading doesn't change a button's size, with and without an icon.
 */
import { View } from 'react-native';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { Button } from './Button';

test.each([{}, { icon: 'check' }] as const)('a button keeps its size while it loads: %j', async look => {
  // Without flex-start both buttons would stretch to the same width and the comparison would prove
  // nothing.
  show(
    <View style={{ alignItems: 'flex-start' }}>
      <Button {...look}>Save</Button>
      <Button {...look} loading>
        Save
      </Button>
    </View>,
  );
  const buttons = page.getByRole('button');
  await expect.element(buttons.first()).toBeVisible();
  // Width and height form one string, so a single entry in the set means that both agree.
  const sizes = () =>
    buttons.elements().map(button => `${button.getBoundingClientRect().width} ${button.clientHeight}`);
  expect(new Set(sizes()).size).toBe(1);
});
