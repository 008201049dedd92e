import { useRef } from 'react';
import { logFailure } from '~/core/log';
import { getPlatform } from '~/device/launch';
import { checkPermission, openSettings, type Permission, requestPermission } from '~/device/permissions';
import { getGlobalT } from '~/i18n';
import { Alert } from './overlays/Alert';

/** What a feature needs on each platform. Nothing is asked on a platform that isn't named. */
type Needed = { [Platform in ReturnType<typeof getPlatform>]?: Permission };

/**
 * Asks the user for a permission where that is necessary, and explains a refusal:
 *
 *     const { check } = usePermissions({ android: 'location', ios: 'location' });
 *     if (await check()) …
 *
 * With `isQuiet` a refusal isn't explained.
 */
export function usePermissions(needed: Needed) {
  const latest = useRef(needed);
  latest.current = needed;
  const functions = useRef({ check: (isQuiet = false) => check(latest.current[getPlatform()], isQuiet) });
  return functions.current;
}

async function check(permission: Permission | undefined, isQuiet: boolean): Promise<boolean> {
  if (!permission) return true;
  try {
    let state = await checkPermission(permission);
    if (state === 'denied') state = await requestPermission(permission);
    // Somebody may have closed the first question by mistake.
    if (state === 'denied') state = await requestPermission(permission);
    if (state === 'unavailable' && !isQuiet) tellUnavailable();
    if (state === 'blocked' && !isQuiet) tellBlocked();
    return state === 'granted' || state === 'limited';
  } catch (failure) {
    logFailure('Cannot ask for a permission: ', failure);
    return false;
  }
}

const tellUnavailable = () =>
  Alert.show({
    icon: 'error',
    title: 'commons:error',
    subtitle: 'commons:permissionUnavailable',
    showCancel: false,
    onAccept: () => undefined,
  });

const tellBlocked = () =>
  Alert.show({
    icon: 'error',
    title: 'commons:permissionDeclined',
    subtitle: 'commons:permissionRequired',
    actions: openSettings && [
      {
        label: getGlobalT()('commons:openSettings'),
        color: 'white',
        background: 'green500',
        onPress: openSettings,
      },
    ],
  });
