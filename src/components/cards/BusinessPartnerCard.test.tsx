/*
 * Renders the customer card in a browser against a started app that holds one partner with just a
 * first and a last name, and expects both names joined by a space.
 */
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { BusinessPartnerCard } from './BusinessPartnerCard';

test('a private customer is shown by first and last name', async () => {
  const kim = { BusinessPartnerId: 'kim', FirstName: 'Kim', LastName: 'Larsen' };
  const app = await startApp({ records: { BusinessPartner: [kim] } });
  onTestFinished(() => app.stop());
  show(
    <Provider store={app.store}>
      <BusinessPartnerCard businessPartnerId="kim" />
    </Provider>,
  );
  // Retries until the name is visible, so the record may arrive after the first render.
  await expect.element(page.getByText('Kim Larsen')).toBeVisible();
});
