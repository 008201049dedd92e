import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { navigationRef } from '~/routing/navigationRef';
import { show } from '~tests/show';
import { Button } from '../Button';
import { Alert } from './Alert';
import { Modal } from './Modal';
import { ModalDialog } from './ModalDialog';

const dialog = page.getByRole('dialog');
const beside = { position: { x: 5, y: 5 } };
const Stack = createStackNavigator();

const closed: string[] = [];

const Question = () => (
  <ModalDialog isVisible title="Question" onClose={() => closed.push('question')}>
    {null}
  </ModalDialog>
);

test('a press beside a dialog closes it, and leaves the route that draws it', async () => {
  show(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="List" component={Modal} />
        <Stack.Screen name="Question" component={Question} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await expect.poll(() => navigationRef.isReady()).toBe(true);
  navigationRef.dispatch({ type: 'NAVIGATE', payload: { name: 'Question' } });
  await dialog.click(beside);
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe('List');
  expect(closed).toEqual(['question']);

  navigationRef.dispatch({ type: 'NAVIGATE', payload: { name: 'Question' } });
  await expect.element(page.getByRole('heading', { name: 'Question' })).toBeVisible();
  Modal.show({ title: 'Over it', onClose: () => closed.push('modal') });
  await expect.element(page.getByRole('dialog', { name: 'Over it' })).toBeVisible();
  await page.getByRole('dialog', { name: 'Over it' }).click(beside);
  expect(closed).toEqual(['question', 'modal']);
  expect(navigationRef.getCurrentRoute()?.name).toBe('Question');
});

test('an alert closes before its answer is carried out, which may ask again', async () => {
  const again = () => Alert.show({ title: 'commons:warning', showCancel: false, onAccept: () => undefined });
  const ask = () => Alert.show({ rowTitle: 'Sure?', actions: [{ label: 'Reject', onPress: again }] });
  show(
    <>
      <Button label="Ask" onPress={ask} />
      <Alert />
    </>,
  );
  await page.getByText('Ask').click();
  await page.getByRole('button', { name: 'Reject' }).click();
  await expect.element(page.getByText('Warning')).toBeVisible();
  expect(dialog.getByRole('button').elements()).toHaveLength(1);
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect.element(dialog).not.toBeInTheDocument();
});
