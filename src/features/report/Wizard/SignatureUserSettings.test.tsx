import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { SignatureUserSettings } from './SignatureUserSettings';

test("the user's main organisation can issue a report if the device doesn't know that of the order", async () => {
  const app = await startWithOrder();
  onTestFinished(() => app.stop());
  const { dispatch, getState } = app.store;
  dispatch.app.setUser({ ...getState().app.user, Organizations: [], MainOrganizationId: 'south' });
  dispatch.organization.setOrganizations({ south: { OrganizationId: 'south', Name: 'South' } });
  show(
    <Provider store={app.store}>
      <SignatureUserSettings />
    </Provider>,
  );
  await page.getByRole('combobox', { name: 'Organization' }).click();
  await page.getByRole('option', { name: 'South' }).click();
  await expect.poll(() => getState().signature.organizationId).toBe('south');
});
