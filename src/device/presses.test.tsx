import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Button, Card } from '~/components';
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
  expect(opacities()).toEqual(['1', '0.5']);
  await expect.poll(opacities).toEqual(['1', '1']);

  send('pointerdown', card);
  await expect.poll(opacities).toEqual(['0.5', '1']);
  send('pointercancel', card);
  expect(opacities()).toEqual(['1', '1']);
});
