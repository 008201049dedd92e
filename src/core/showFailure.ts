import { getGlobalT } from '~/i18n';
import { dialogs } from './dialogs';
import { getErrorDescriptionByJson } from './helpers/errors';

/** Tells the user why something failed: in the error's own words, or in ours for a failure of the host. */
export function showFailure(failure: unknown) {
  const t = getGlobalT();
  const text = failure instanceof Error ? failure.message : getErrorDescriptionByJson(failure);
  dialogs.showAlert(t('errors:title'), text, [
    { text: t('commons:close'), type: 'text', onPress: () => undefined },
  ]);
}
