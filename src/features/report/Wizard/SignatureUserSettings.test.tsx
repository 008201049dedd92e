/*
 * Checks which issuers the settings offer when the device lacks records of organisations. The
 * cases differ only in the known records and the expected titles.
 */
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { SignatureUserSettings } from './SignatureUserSettings';

test.each([
  [
    "the user's main organisation, if the device doesn't know that of the order",
    { south: { OrganizationId: 'south', Name: 'South' } },
    ['South'],
  ],
  ['all organisations by their ids, if the device knows none', {}, ['south', 'north']],
])('a report can be issued by %s', async (_, known, offered) => {
  const app = await startWithOrder();
  onTestFinished(() => app.stop());
  const { dispatch, getState } = app.store;
  // With no further organisations, the candidates are south from the user and then north from the
  // order.
  dispatch.app.setUser({ ...getState().app.user, Organizations: [], MainOrganizationId: 'south' });
  // If south is known, north is dropped and the name is shown. If none is known, both ids stay.
  dispatch.organization.setOrganizations(known);
  show(
    <Provider store={app.store}>
      <SignatureUserSettings />
    </Provider>,
  );
  await page.getByRole('combobox', { name: 'Organization' }).click();
  const options = page.getByRole('option');
  await expect.poll(() => options.elements().map(option => option.textContent)).toEqual(offered);
  // South comes first in both cases, so one expectation fits both.
  await options.first().click();
  await expect.poll(() => getState().signature.organizationId).toBe('south');
});
