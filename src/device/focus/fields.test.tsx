/*
 * Draws a text field, a dialog and a web page in turn and checks `isTyping` after each change.
 * After a redraw the answer is polled, since the page may not have changed yet.
 */
import type { ReactNode } from 'react';
import { TextInput, View } from 'react-native';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { WebView } from '../WebView';
import { isTyping } from './fields';

test('somebody is typing while a text field has the focus, or a dialog or another web page is open', async () => {
  // The last dialog is there in every drawing but hidden, so counting dialogs without checking
  // visibility would fail the first expectation.
  const draw = (open?: ReactNode) => (
    <>
      <TextInput aria-label="Search" />
      {open}
      <View role="dialog" style={{ display: 'none' }} />
    </>
  );
  const redraw = show(draw());
  await expect.element(page.getByLabelText('Search')).toBeVisible();
  expect(isTyping()).toBe(false);
  await page.getByLabelText('Search').click();
  expect(isTyping()).toBe(true);
  await userEvent.tab();
  expect(isTyping()).toBe(false);
  redraw(draw(<View role="dialog" style={{ height: 50 }} />));
  await expect.poll(isTyping).toBe(true);
  redraw(draw());
  await expect.poll(isTyping).toBe(false);
  const signIn = (
    <WebView address={`${location.origin}/sign-in`} label="Sign in" onNavigate={() => undefined} />
  );
  // With no visible dialog and no focused field, only a frame inside the main part can make this
  // true.
  redraw(draw(<View role="main">{signIn}</View>));
  await expect.poll(isTyping).toBe(true);
});
