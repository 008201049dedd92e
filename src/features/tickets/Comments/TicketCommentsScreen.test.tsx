/*
 * Tests the comments of a request in a browser, with a started app and records made up for each
 * case. They cover the way back to the newest comment, drafts that survive editing, the height of
 * the text field, and a scroll position that must hold while typing.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { TicketCommentsScreen } from './TicketCommentsScreen';

const Stack = createStackNavigator();

/** Opens a request with one comment of the user for each day. */
async function openComments(days: number) {
  const user = { Email: 'ada@example.com', MainOrganizationId: 'heating' };
  // The stamps lie one day of 86,400,000 milliseconds apart, so Day 0 is the oldest, and with 40
  // comments Day 39 is the newest. All carry the user's own address as their author.
  const Comment = Array.from({ length: days }, (_, day) => ({
    CommentId: `${day}`,
    Text: `Day ${day}`,
    ChangeControl: { TimeStamp: day * 86_400_000, UserId: user.Email },
    ObjectId: 'leak',
    ObjectType: 'Ticket',
  }));
  const app = await startApp({ user, records: { Comment } });
  onTestFinished(() => app.stop());
  // The comments are loaded and the request selected before rendering, as the screen is given no
  // parameters here.
  await app.store.dispatch.comments.getTicketComments('leak');
  app.store.dispatch.ticket.setSelectedId('leak');
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name="Comments" component={TicketCommentsScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  return app;
}

test('a button leads back from old comments to the newest one', async () => {
  await openComments(40);
  const newest = page.getByText('Day 39', { exact: true });
  const button = page.getByRole('button', { name: 'Newest comment' });
  await expect.element(newest).toBeInViewport();
  await expect.element(button).not.toBeInTheDocument();
  page.getByText('Day 32', { exact: true }).element().scrollIntoView();
  // Waits until the newest comment has really left the view. Otherwise the check after the click
  // could pass without any scrolling back.
  await expect.element(newest).not.toBeInViewport();
  await button.click();
  await expect.element(newest).toBeInViewport();
  await expect.element(button).not.toBeInTheDocument();
});

test('what was typed comes back after other comments were edited', async () => {
  const app = await openComments(2);
  const field = page.getByRole('textbox', { name: 'Write a comment' });
  // The index fits exactly two comments: day 0 is the button at 1 - 0 = 1, day 1 the one at 0.
  const edit = async (day: number) => {
    // The newest comment stands first on the page.
    await page
      .getByRole('button', { name: 'more' })
      .nth(1 - day)
      .click();
    await page.getByText('Edit', { exact: true }).click();
  };
  // Three drafts are in play: the new comment, Day 0 and Day 1. Turning from Day 0 to Day 1
  // without saving must keep "Monday", while cancelling or saving an edit must bring back the text
  // of the new comment.
  await field.fill('The gasket');
  await edit(0);
  await expect.element(field).toHaveValue('Day 0');
  await field.fill('Monday');
  await edit(1);
  await expect.element(field).toHaveValue('Day 1');
  await page.getByText('Cancel').click();
  await expect.element(field).toHaveValue('The gasket');
  await edit(0);
  await expect.element(field).toHaveValue('Monday');
  await page.getByText('Save').click();
  await expect.element(field).toHaveValue('The gasket');
  const { ticketComments } = app.store.getState().comments;
  // Only the saved edit may reach the store. Day 1 was opened and cancelled, so it keeps its text.
  expect(Object.values(ticketComments.leak ?? {}).map(({ Text }) => Text)).toEqual(['Monday', 'Day 1']);
});

test('the field is as high as its text', async () => {
  await openComments(1);
  const field = page.getByRole('textbox', { name: 'Write a comment' });
  const getHeight = () => field.element().clientHeight;
  await expect.element(field).toBeVisible();
  // The height of the empty field is the measure for both directions: it must grow with three
  // lines and return to exactly this value once cleared.
  const line = getHeight();
  await field.fill('The gasket\nleaks\nagain.');
  await expect.poll(getHeight).toBeGreaterThan(line);
  // Equal heights mean that no line is hidden and the field has nothing to scroll.
  expect(field.element().scrollHeight).toBe(getHeight());
  await field.fill('');
  await expect.poll(getHeight).toBe(line);
});

test('older comments stay where they are while a text of several lines is typed', async () => {
  // As in Safari, the browser neither fits the field to its text nor scrolls back what has moved.
  const supports = vi.spyOn(CSS, 'supports').mockReturnValue(false);
  const style = document.head.appendChild(document.createElement('style'));
  style.textContent = '* { overflow-anchor: none }';
  // Registered before the app starts, so the spy and the style are removed even if a later step
  // fails. Left in place, they would affect other tests on this page.
  onTestFinished(() => {
    supports.mockRestore();
    style.remove();
  });
  await openComments(20);
  const field = page.getByRole('textbox', { name: 'Write a comment' });
  // The final line break already gives the field its fourth line. The full stop typed later fills
  // that line without adding one, so the field keeps its height and the comments have no reason to
  // move.
  await field.fill('The gasket\nleaks\nagain\n');
  const oldest = page.getByText('Day 0', { exact: true });
  await expect.element(oldest).toBeInTheDocument();
  oldest.element().scrollIntoView();
  // Measured from the top of the viewport, so a shift of the list shows even if its scroll offset
  // is unchanged.
  const getPlace = () => oldest.element().getBoundingClientRect().top;
  const place = getPlace();
  await userEvent.type(field, '.');
  await expect.element(field).toHaveValue('The gasket\nleaks\nagain\n.');
  expect(getPlace()).toBe(place);
});
