import { View } from 'react-native';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Button, Text } from '~/kit';
import { show } from '~tests/show';
import { ToastPlace } from './ToastPlace';

test('a toast covers no button, also on the next screen, and presses go to what lies below it', async () => {
  const render = show(<Screen bottom={70} />);
  const toast = page.getByText('Saved');
  await expect.element(toast).toBeVisible();
  const edges = (name: string) => page.getByText(name).element().getBoundingClientRect();
  const isClear = (name: string) =>
    edges(name).top >= edges('Saved').bottom || edges(name).bottom <= edges('Saved').top;
  await expect.poll(() => isClear('Continue')).toBe(true);
  const { x, y } = edges('Saved');
  expect(document.elementFromPoint(x + 1, y + 1)?.textContent).toContain('A long card');

  render(<Screen bottom={innerHeight - edges('Saved').bottom} />);
  await expect.poll(() => isClear('Continue')).toBe(true);
});

const Screen = ({ bottom }: { bottom: number }) => (
  <View style={{ flex: 1 }}>
    <Text style={{ flex: 1 }}>A long card</Text>
    <View style={{ position: 'absolute', bottom, width: '100%' }}>
      <Button>Continue</Button>
    </View>
    <ToastPlace bottom={60}>
      <Text>Saved</Text>
    </ToastPlace>
  </View>
);
