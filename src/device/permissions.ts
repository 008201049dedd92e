/** What the app can ask the user for. */
export type Permission = 'camera' | 'location' | 'library';

/**
 * "denied" means that the app may ask, and "blocked" that the user has refused for good. "unavailable" means that the
 * device can't do it.
 */
type PermissionState = 'granted' | 'limited' | 'denied' | 'blocked' | 'unavailable';

/** Opens the settings in which the user can lift a refusal. Undefined here, since a page can't open those of the browser. */
export const openSettings = undefined as (() => void) | undefined;

const states = { granted: 'granted', prompt: 'denied', denied: 'blocked' } as const;

/**
 * What the user has allowed since the page was loaded. Firefox and Safari only allow it for a while, and then say that
 * they would ask again.
 */
const allowed = new Set<Permission>();

export async function checkPermission(permission: Permission): Promise<PermissionState> {
  const state = await readPermission(permission);
  return state === 'denied' && allowed.has(permission) ? 'granted' : state;
}

async function readPermission(permission: Permission): Promise<PermissionState> {
  // The browser only gives the app the files that the user chooses.
  if (permission === 'library') return 'granted';
  if (permission === 'location') return navigator.geolocation ? query('geolocation') : 'unavailable';
  const { mediaDevices } = navigator;
  // Pages without encryption have none.
  if (!mediaDevices) return 'unavailable';
  const devices = await mediaDevices.enumerateDevices();
  return devices.some(({ kind }) => kind === 'videoinput') ? query('camera') : 'unavailable';
}

/** Asks the user, unless the answer is known. */
export async function requestPermission(permission: Permission): Promise<PermissionState> {
  const state = await checkPermission(permission);
  if (state !== 'denied') return state;
  const isGranted = await (permission === 'camera' ? tryCamera() : tryLocation());
  if (isGranted) {
    allowed.add(permission);
    return 'granted';
  }
  // Somebody who only closes the question can be asked again.
  return checkPermission(permission);
}

async function query(name: string): Promise<PermissionState> {
  try {
    return states[(await navigator.permissions.query({ name: name as PermissionName })).state];
  } catch {
    // Some browsers don't tell before they are asked.
    return 'denied';
  }
}

async function tryCamera() {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ video: true });
    for (const track of stream.getTracks()) track.stop();
    return true;
  } catch {
    return false;
  }
}

const tryLocation = () =>
  new Promise<boolean>(resolve =>
    navigator.geolocation.getCurrentPosition(
      () => resolve(true),
      ({ code, PERMISSION_DENIED }) => resolve(code !== PERMISSION_DENIED),
      { maximumAge: Number.POSITIVE_INFINITY, timeout: 10_000 },
    ),
  );
