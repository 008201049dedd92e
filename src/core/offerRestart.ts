import { getGlobalT } from '~/i18n';
import { BundleManager } from '~/platform';
import { choose } from './questions';

/** Tells that nothing can be read or stored any more, and restarts the app once the user has seen it. */
export async function offerRestart(): Promise<void> {
  const t = getGlobalT('screens:Error');
  await choose(t('stopped.title'), t('stopped.description'), {
    restart: { text: t('restart'), type: 'contained' },
  });
  await BundleManager.restartCurrentBundle();
}
