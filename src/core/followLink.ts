import { openLink } from '~/device/links';
import { getGlobalT } from '~/i18n';
import { dialogs } from './dialogs';

/** Opens a link from a user or the office. If the app can't open it, the user is told. */
export function followLink(link: string, template?: string) {
  const address = hasScheme.test(link) ? link : `https://${link}`;
  if (openLink(address, template)) return;
  const t = getGlobalT();
  dialogs.showAlert(t('screens:Links.error.title'), t('screens:Links.error.subtitle', { url: link }), [
    { text: t('commons:close'), type: 'text', onPress: () => undefined },
  ]);
}

/** A colon before a digit starts a port: "pump.example:8080" has no scheme. */
const hasScheme = /^[a-z][a-z\d+.-]*:(?!\d)|^(mailto|tel|sms|geo|maps):/i;
