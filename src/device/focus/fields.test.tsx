import { TextInput, View } from 'react-native';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { isTyping } from './fields';

test('somebody is typing while a text field has the focus, or a dialog is open', async () => {
  const draw = (isOpen: boolean) => (
    <>
      <TextInput aria-label="Search" />
      {isOpen && <View role="dialog" style={{ height: 50 }} />}
      <View role="dialog" style={{ display: 'none' }} />
    </>
  );
  const redraw = show(draw(false));
  await expect.element(page.getByLabelText('Search')).toBeVisible();
  expect(isTyping()).toBe(false);
  await page.getByLabelText('Search').click();
  expect(isTyping()).toBe(true);
  await userEvent.tab();
  expect(isTyping()).toBe(false);
  redraw(draw(true));
  await expect.poll(isTyping).toBe(true);
});
