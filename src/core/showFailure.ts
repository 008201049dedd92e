import { getGlobalT } from '~/i18n';
import { dialogs } from './dialogs';
import { getErrorDescriptionByJson, isStorageFull } from './helpers/errors';

/** Shows why something has failed: the error's message, or our own text for a failure of the host. */
export function showFailure(failure: unknown) {
  const t = getGlobalT();
  const text = isStorageFull(failure)
    ? t('errors:commons.storageFull')
    : failure instanceof Error
      ? failure.message
      : getErrorDescriptionByJson(failure);
  dialogs.showAlert(t('errors:title'), text, [
    { text: t('commons:close'), type: 'text', onPress: () => undefined },
  ]);
}
