/*
 * Runs the backlog screen in a started app and searches twice: first with an answer that has no
 * matches, then with a refused request. The second must show the failure and no longer the text
 * for an empty list.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { demo } from '~host/demo';
import { MARTA, NORTH } from '~host/demo/people';
import { startApp } from '~tests/app';
import { showScreens } from '~tests/showScreens';
import { TeamBacklogScreen } from './TeamBacklogScreen';

test("a list that can't be read doesn't count as empty, also after a search that has found nothing", async () => {
  const user = { Email: MARTA, MainOrganizationId: NORTH };
  const app = await startApp({ user, cloud: { records: demo.records } });
  onTestFinished(() => app.stop());
  await showScreens(app.store, ERoute.TEAM_BACKLOG_DETAILS, {
    [ERoute.TEAM_BACKLOG_SCREEN]: TeamBacklogScreen,
  });
  navigationRef.navigate(ERoute.TEAM_BACKLOG_SCREEN);
  const search = page.getByRole('textbox', { name: 'Search' });
  const nothing = page.getByText('No entries available');
  // The empty text has to appear first, or its absence at the end would prove nothing.
  await search.fill('nowhere');
  await expect.element(nothing).toBeVisible();

  // From here on the list request fails. The next search needs another text, since only a changed
  // choice sends a request.
  app.device.cloud.refuse['read-team-backlog-basic'] = 500;
  await search.fill('filter');
  await expect.element(page.getByText('Something is wrong, try again later')).toBeVisible();
  await expect.element(nothing).not.toBeInTheDocument();
});
