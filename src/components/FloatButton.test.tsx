import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { FloatButton } from './FloatButton';

const Stack = createStackNavigator();

const create = vi.fn();
const List = () => <FloatButton data={[{ label: 'commons:comment', icon: 'comment', onPress: create }]} />;

test('its actions can be chosen and left by keyboard', async () => {
  show(
    <NavigationContainer>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="List" component={List} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  const main = page.getByRole('button', { name: 'Add' });
  const action = page.getByRole('button', { name: 'Comment' });
  await expect.element(main).toBeVisible();
  await userEvent.tab();
  await userEvent.keyboard('{Enter}{Escape}');
  await expect.element(action).not.toBeInTheDocument();
  await expect.element(main).toHaveFocus();

  await userEvent.keyboard('{Enter}{Tab}{Enter}');
  expect(create).toHaveBeenCalledOnce();
  await expect.element(main).toHaveFocus();
});
