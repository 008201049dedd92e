/*
 * Checks that a granted request for the camera counts in later checks, even if the browser's own
 * query doesn't show it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { checkPermission, requestPermission } from './permissions';

test('a camera that the user has allowed for now counts as granted until the page is closed', async () => {
  // As in Firefox, which would ask again.
  const query = vi.spyOn(navigator.permissions, 'query');
  onTestFinished(() => query.mockRestore());
  query.mockResolvedValue({ state: 'prompt' } as PermissionStatus);
  expect(await checkPermission('camera')).toBe('denied');
  expect(await requestPermission('camera')).toBe('granted');
  // The query still answers "prompt", so this result must come from the request.
  expect(await checkPermission('camera')).toBe('granted');
});
