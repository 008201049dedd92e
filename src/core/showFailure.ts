import { getGlobalT } from '~/i18n';
import { dialogs } from './dialogs';
import { getErrorDescriptionByJson, isStorageFull, ToldError } from './helpers/errors';
import { logFailure } from './log';

/** Shows why something has failed, as far as there is a text for the user. */
export function showFailure(failure: unknown) {
  const t = getGlobalT();
  dialogs.showAlert(t('errors:title'), describe(failure), [
    { text: t('commons:close'), type: 'text', onPress: () => undefined },
  ]);
}

function describe(failure: unknown): string {
  const t = getGlobalT();
  if (isStorageFull(failure)) return t('errors:commons.storageFull');
  if (failure instanceof ToldError) return failure.message;
  if (!(failure instanceof Error)) return getErrorDescriptionByJson(failure);
  // Only the log tells the cause.
  logFailure('The user was told of a failure: ', failure);
  return t('screens:Error.description');
}
