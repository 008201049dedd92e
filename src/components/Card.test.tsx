import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { Button } from './Button';
import { Card } from './Card';

test('Enter presses a card with content once, and a button on it only presses that', async () => {
  const open = vi.fn();
  const call = vi.fn();
  show(
    <Card title="Pump" onPress={open}>
      <Button label="Call" onPress={call} />
    </Card>,
  );
  await expect.element(page.getByText('Pump')).toBeVisible();
  await userEvent.keyboard('{Tab}{Enter}');
  expect(open).toHaveBeenCalledOnce();
  await userEvent.keyboard('{Tab}{Enter}');
  expect(call).toHaveBeenCalledOnce();
  expect(open).toHaveBeenCalledOnce();
});
