import { TextInput } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { watchBackButton } from './backButton';

test('the back button stays in the app after somebody has only typed, also if it is pressed twice at once', async () => {
  const goBack = vi.fn();
  onTestFinished(watchBackButton(goBack));
  show(<TextInput aria-label="Name" />);
  await expect.element(page.getByLabelText('Name')).toBeVisible();
  // Focuses the field without a click, so only the `input` events can add history entries.
  await userEvent.tab();
  await userEvent.keyboard('Lena');
  // With four letters typed from an empty state, this leads from entry 4 to 2. The page steps
  // forward twice, and only the arrival at 4 counts as a press.
  history.go(-2);
  await expect.poll(() => goBack.mock.calls).toHaveLength(1);
  await expect.element(page.getByLabelText('Name')).toHaveValue('Lena');
});
