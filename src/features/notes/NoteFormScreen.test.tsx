/*
 * Walks one comment through the form in a browser: written, nearly abandoned, refused by the
 * storage and at last stored. The steps build on each other, as the same text has to survive both
 * the cancelled dialog and the failed save.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { Api } from '~/core/api';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { NoteFormScreen } from './NoteFormScreen';

const { COMMENTS, CONTENT_FORM } = ERoute;

test('a comment is only lost if the user wants it, and its form closes once it is stored', async () => {
  const app = await startWithOrder();
  onTestFinished(app.stop);
  await showScreens(app.store, COMMENTS, { [CONTENT_FORM]: NoteFormScreen });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const text = page.getByRole('textbox', { name: 'Comment', exact: true });
  navigationRef.navigate(CONTENT_FORM, { kind: 'comment' });
  await text.fill('The seal is worn.');

  // Unsaved text makes going back open a dialog. Cancel has to keep the form and its input.
  navigationRef.goBack();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // Makes the storing call fail, so that the first save reports an error and leaves the text in
  // place.
  app.device.broken.add('insertOrUpdateBusinessObject');
  await press('Save');
  await expect.poll(() => app.reports.map(({ kind }) => kind)).toEqual(['error']);
  await expect.element(text).toHaveValue('The seal is worn.');

  app.device.broken.clear();
  await press('Save');
  await expect.poll(getRoute).toBe(COMMENTS);
  // Exactly one comment may exist, so the failed attempt must not have left a second one.
  const comments = [...((await Api.get('Comment'))?.values() ?? [])];
  expect(comments.map(({ Text }) => Text)).toEqual(['The seal is worn.']);
});
