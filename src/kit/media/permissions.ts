/*
 * Finds out whether the camera or the picture library may be used, and boils the platform's states
 * down to yes or no. A denied permission leads to the kit's own question and, if approved, to that
 * of the platform. A blocked or unavailable one leads to a notice instead, with a way to the
 * settings where there is one.
 */
import { ask } from '~/core/questions';
import { checkPermission, openSettings, type Permission, requestPermission } from '~/device/permissions';
import { getTexts } from '~/i18n';
import { Alert } from '../overlays/Alert';
import { kitTheme } from '../theme';

/** Asks for the camera, and explains a refusal. Answers whether it may be used. */
export const cameraPermissions = async () => kitTheme.platform.OS === 'windows' || getPermission('camera');

/**
 * On Android the answer is yes without a check.
 */
export const libraryPermissions = async () => kitTheme.platform.OS === 'android' || getPermission('library');

/**
 * A "no" to the kit's own question counts as 'blocked' for this call only: 'denied' becomes
 * 'blocked', the notice shows and the answer is false. The next call checks the state afresh.
 */
async function getPermission(permission: Permission): Promise<boolean> {
  let state = await checkPermission(permission);
  // Has to stand before the test for 'unavailable' below, which would show the notice and answer
  // false.
  if (permission === 'library' && kitTheme.platform.OS === 'ios' && state === 'unavailable') return true;
  if (state === 'denied')
    state = (await wantsToApprove(permission)) ? await requestPermission(permission) : 'blocked';
  // Nothing waits for the notice, so it may still be open when the caller gets its answer.
  if (state === 'blocked' || state === 'unavailable') tellSettings(permission);
  return state === 'granted' || state === 'limited';
}

/**
 * Brings the texts of both permissions under the same names, so that the question and the notice
 * needn't tell them apart.
 */
function getAlertTexts(permission: Permission) {
  const texts = getTexts('components', 'Upload');
  return permission === 'camera'
    ? { ...texts, title: texts.cameraAccess, request: texts.cameraRequest, refusal: texts.cameraUnavailable }
    : {
        ...texts,
        title: texts.libraryAccess,
        request: texts.libraryRequest,
        refusal: texts.libraryUnavailable,
      };
}

const refuse = { type: 'text', color: 'error' } as const;
const accept = { type: 'contained', color: 'primary' } as const;

function wantsToApprove(permission: Permission) {
  const { title, request, close, approve } = getAlertTexts(permission);
  return ask(title, request, { ...accept, text: approve }, { ...refuse, text: close });
}

/**
 * Where `openSettings` is missing, the close button stands alone. The final `false` makes the
 * alert not cancelable, so the user has to press a button.
 */
function tellSettings(permission: Permission) {
  const { title, refusal, close, settings } = getAlertTexts(permission);
  const buttons = [{ ...refuse, text: close }];
  const withSettings = openSettings && [...buttons, { ...accept, text: settings, onPress: openSettings }];
  Alert.show(title, refusal, withSettings ?? buttons, false);
}
