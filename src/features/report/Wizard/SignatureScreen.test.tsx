/*
 * Walks through the signature screen in a browser whose canvas export is replaced, so that a drawn
 * signature can't be written, and watches when the Next button is blocked.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { navigationRef } from '~/routing/navigationRef';
import { EReport, ERoute } from '~/schema';
import { draw } from '~tests/draw';
import { startWithOrder } from '~tests/order';
import { showScreens } from '~tests/showScreens';
import { SignatureScreen } from './SignatureScreen';

test('a report waits for a signature that the browser can’t write, as long as its pad is there', async () => {
  const app = await startWithOrder();
  onTestFinished(app.stop);
  const { serviceReportSettings, signature } = app.store.dispatch;
  // Adds or removes the signature steps while the screen is open, since the screen selects this
  // setting from the store.
  const askForSignatures = (IsVisible: boolean) =>
    serviceReportSettings.setServiceReportSettings({
      DEFAULT: { ServiceReportSettingsId: 'DEFAULT', Sections: { Signature: { IsVisible } } },
    });
  askForSignatures(true);
  await showScreens(app.store, ERoute.ORDER_DETAILS, { [ERoute.SIGNATURE]: SignatureScreen });
  navigationRef.navigate(ERoute.SIGNATURE, { reportType: EReport.SERVICE_REPORT });
  const next = page.getByRole('button', { name: 'Next' });
  await expect.element(next).toBeVisible();
  // The first step can't be left without an organisation. The language is set by the screen
  // itself.
  signature.setOrganization('north');
  // The first click leads to the preview, the second to the technician's pad.
  await next.click();
  await next.click();

  // This data URL carries no image, as if the canvas could not be exported.
  const writing = vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue('data:,');
  onTestFinished(() => writing.mockRestore());
  const sign = () => draw(page.getByRole('img').element(), [0.1, 0.3], [0.9, 0.3]);
  sign();
  await expect.element(next).toBeDisabled();
  // The settings of another branch ask for none.
  askForSignatures(false);
  await expect.element(page.getByRole('img')).not.toBeInTheDocument();
  // The pad comes back empty, so the earlier failure must not block the step any longer.
  askForSignatures(true);
  await expect.element(next).toBeEnabled();

  sign();
  await expect.element(next).toBeDisabled();
  writing.mockRestore();
  // Force makes the click go ahead without waiting for the button to be enabled, which it was not
  // a moment ago.
  await next.click({ force: true });
  await expect.element(page.getByRole('textbox')).toBeVisible();
  expect(app.store.getState().signature.technicianSignature).toMatch(/^data:image/);
});
