import { showSystemAlert } from '~/device/systemAlert';
import { type Bundle, BundleManager } from '~/platform';
import { BundleName } from '~/schema';

/** Starts the app. If it isn't on the device, this tells the user and answers false. */
export async function startInitialBundle(bundles: Bundle[] | undefined): Promise<boolean> {
  const bundle = bundles?.find(({ bundlename }) => bundlename === BundleName.Lumenfold);
  if (!bundle) {
    showSystemAlert(whyNone(bundles));
    return false;
  }
  await BundleManager.startMainMenuBundle(bundle.applicationId, bundle.bundlename);
  return true;
}

function whyNone(bundles: Bundle[] | undefined) {
  if (!bundles) return 'bundle list not found.';
  return bundles.length ? 'Initial bundle not found.' : 'bundle list is empty.';
}
