/*
 * Sends made-up pointer events to rendered buttons and reads how they look, by their opacity or by
 * `data-pressed`. `markPressed` sets that mark, and `unmark` takes it away, either at once or
 * through `unmarkLater`.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Button, Card } from '~/components';
import { fromDevice } from '~/platform/session';
import { show } from '~tests/show';

test('only the innermost button looks pressed, until its screen is there or a scroll begins', async () => {
  show(
    <Card title="Pump" onPress={() => {}}>
      <Button label="Call" onPress={() => {}} />
    </Card>,
  );
  await expect.element(page.getByText('Pump')).toBeVisible();
  const [card, button] = ['link', 'button'].map(role => page.getByRole(role).element());
  const send = (type: string, target = button) =>
    target?.dispatchEvent(new PointerEvent(type, { bubbles: true }));
  const opacities = () => [card, button].map(element => element && getComputedStyle(element).opacity);

  send('pointerdown');
  await expect.poll(opacities).toEqual(['1', '0.5']);
  send('pointerup');
  // Read without waiting: after a release the mark stays for at least 150 ms, whereas the
  // cancelled press below loses it at once.
  expect(opacities()).toEqual(['1', '0.5']);
  await expect.poll(opacities).toEqual(['1', '1']);

  send('pointerdown', card);
  await expect.poll(opacities).toEqual(['0.5', '1']);
  send('pointercancel', card);
  expect(opacities()).toEqual(['1', '1']);
});

test('a button looks pressed until the device has answered what it asked', async () => {
  show(<Button label="Filter" onPress={() => {}} />);
  await expect.element(page.getByText('Filter')).toBeVisible();
  const button = page.getByRole('button').element();
  const press = () => {
    for (const type of ['pointerdown', 'pointerup'])
      button.dispatchEvent(new PointerEvent(type, { bubbles: true }));
  };
  let answer = () => {};
  fromDevice(
    new Promise<void>(resolve => {
      answer = resolve;
    }),
  );
  press();
  // 400 ms is beyond the shortest time of 150 and well below the longest of 2000, so the mark is
  // still there only because the device hasn't answered. After the answer, the next look follows
  // within about 50 ms.
  await new Promise(resolve => setTimeout(resolve, 400));
  expect(button).toHaveAttribute('data-pressed');
  answer();
  await expect.element(button).not.toHaveAttribute('data-pressed');
});
