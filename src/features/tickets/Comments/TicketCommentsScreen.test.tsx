import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { TicketCommentsScreen } from './TicketCommentsScreen';

const Stack = createStackNavigator();

test('a button leads back from old comments to the newest one', async () => {
  const of = { ObjectId: 'leak', ObjectType: 'Ticket' };
  const Comment = Array.from({ length: 40 }, (_, day) => ({
    CommentId: `${day}`,
    Text: `Day ${day}`,
    ChangeControl: { TimeStamp: day * 86_400_000 },
    ...of,
  }));
  const app = await startApp({ records: { Comment } });
  onTestFinished(() => app.stop());
  await app.store.dispatch.comments.getTicketComments('leak');
  app.store.dispatch.ticket.setSelectedId('leak');
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
          <Stack.Screen name="Comments" component={TicketCommentsScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  const newest = page.getByText('Day 39', { exact: true });
  const button = page.getByRole('button', { name: 'Newest comment' });
  await expect.element(newest).toBeInViewport();
  await expect.element(button).not.toBeInTheDocument();
  page.getByText('Day 32', { exact: true }).element().scrollIntoView();
  await expect.element(newest).not.toBeInViewport();
  await button.click();
  await expect.element(newest).toBeInViewport();
  await expect.element(button).not.toBeInTheDocument();
});
