/*
 * Runs the camera screen in a real browser, opened from another screen so that it has somewhere to
 * go back to. The tests follow it through taking a picture, reading a code, missing permission or
 * hardware, closing early and returning from the background. Several hold a promise back or
 * replace a browser function to fix the order of events, and undo the replacement when the test
 * finishes.
 */
import { NavigationContainer, useRoute } from '@react-navigation/native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { Button } from '~/components';
import { Alert } from '~/components/overlays/Alert';
import { Toast } from '~/components/overlays/Toast';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import type { ParamsOf } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { startDevice } from '~tests/device';
import { show } from '~tests/show';
import { cameraScreens } from './routes';

const Stack = createStackNavigator();

/**
 * Passes its own params on to the camera. So each test can hand over its callbacks as the first
 * screen's initial params.
 */
function Opener() {
  const { navigate } = useNavigation();
  const { params } = useRoute();
  return <Button label="Open" onPress={() => navigate(ERoute.CAMERA, params)} />;
}

/** Opens the camera from another screen. */
async function openCamera(params: ParamsOf<'CAMERA'>) {
  show(
    <NavigationContainer documentTitle={{ enabled: false }}>
      <Stack.Navigator>
        <Stack.Screen name="Opener" component={Opener} initialParams={params} />
        <Stack.Screen name={ERoute.CAMERA} component={cameraScreens.CAMERA} />
      </Stack.Navigator>
      <Alert />
      <Toast />
    </NavigationContainer>,
  );
  await page.getByText('Open').click();
}

const camera = page.getByRole('dialog', { name: 'Camera' });
const shutter = page.getByRole('button', { name: 'Take picture' });

test('a photo that could not be stored can be taken again, and two presses take one before the camera closes', async () => {
  const onPictureTaken = vi.fn<(picture: unknown) => Promise<void>>();
  // Only the first call fails. The camera must then show the error and stay open for another try.
  onPictureTaken.mockRejectedValueOnce(new Error('The disk is full.'));
  await openCamera({ onPictureTaken, settings: { maxWidth: 320, quality: 0.5 } });
  await expect.element(shutter).toBeEnabled();
  await shutter.click();
  await expect.element(page.getByText('Error!')).toBeVisible();
  await expect.element(camera).toBeVisible();

  // Gets replaced by the promise's `resolve`, so the test decides when the picture counts as
  // stored.
  let store = () => {};
  onPictureTaken.mockReturnValueOnce(
    new Promise(resolve => {
      store = resolve;
    }),
  );
  // Both presses fall into the time in which the first picture is still being stored. The count of
  // 2 is the failed picture and this one; a third call would mean that the second press took a
  // picture too.
  await shutter.dblClick();
  await expect.poll(() => onPictureTaken.mock.calls.length).toBe(2);
  // Neither the button nor Escape may close the camera before the picture is stored.
  await expect.element(page.getByRole('button', { name: 'back' })).toBeDisabled();
  await userEvent.keyboard('{Escape}');
  await expect.element(camera).toBeVisible();
  store();
  await expect.element(camera).not.toBeInTheDocument();
  expect(onPictureTaken).toHaveBeenCalledTimes(2);
  expect(onPictureTaken.mock.lastCall).toMatchObject([{ type: 'image/jpeg', base64: expect.any(String) }]);
});

test('a code is reported once', async () => {
  const onDataReceived = vi.fn();
  await openCamera({ mode: 'barcode', onDataReceived });
  await expect.element(camera).toBeVisible();
  await expect.element(camera).not.toBeInTheDocument();
  // Compares the whole list of calls, so a second report of the same code would fail here.
  expect(onDataReceived.mock.calls).toEqual([['Valve']]);
});

// In the first case the list of devices stays the browser's own, as the refused permission is
// enough. In the second the permission is there but the list is empty.
test.each([
  ['the permission', 'Permission declined', { state: 'denied' }, undefined],
  ['a camera', 'Permission unavailable', { state: 'granted' }, []],
])('without %s it says so and closes', async (_, text, permission, devices) => {
  const query = vi.spyOn(navigator.permissions, 'query').mockResolvedValue(permission as PermissionStatus);
  const list = vi.spyOn(navigator.mediaDevices, 'enumerateDevices');
  if (devices) list.mockResolvedValue(devices);
  onTestFinished(() => {
    query.mockRestore();
    list.mockRestore();
  });
  await openCamera({});
  await expect.element(page.getByText(text)).toBeVisible();
  await expect.element(camera).not.toBeInTheDocument();
});

test('a camera that starts after its screen was closed goes off again', async () => {
  const { mediaDevices } = navigator;
  const streams: MediaStream[] = [];
  let start = () => {};
  const isWanted = new Promise<void>(resolve => {
    start = resolve;
  });
  // Taken before the spy replaces it, as the mock would otherwise call itself. It is bound because
  // the browser's function needs its own object as `this`.
  const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices);
  const asked = vi.spyOn(mediaDevices, 'getUserMedia').mockImplementation(async wanted => {
    await isWanted;
    streams.push(await getUserMedia(wanted));
    return streams[0] as MediaStream;
  });
  onTestFinished(() => asked.mockRestore());
  await openCamera({});
  // Waits until the camera was asked for, so that the screen closes while the request is still
  // open.
  await expect.poll(() => asked.mock.calls.length).toBe(1);
  await page.getByRole('button', { name: 'back' }).click();
  await expect.element(camera).not.toBeInTheDocument();
  start();
  // The stream comes only after the screen has gone. Its one track must have ended, or the
  // device's camera would stay on.
  await expect.poll(() => streams[0]?.getTracks().map(track => track.readyState)).toEqual(['ended']);
});

test('a camera that tells no step can zoom by parts of a whole', async () => {
  // There is no `step` here. A range input falls back to steps of 1, with which 2.5 would not be a
  // possible value.
  const zoom = { min: 1, max: 10 };
  const told = vi.spyOn(MediaStreamTrack.prototype, 'getCapabilities').mockReturnValue({ zoom } as object);
  onTestFinished(() => told.mockRestore());
  await openCamera({});
  const slider = page.getByRole('slider', { name: 'Zoom' });
  await slider.fill('2.5');
  await expect.element(slider).toHaveValue('2.5');
});

test('the camera starts again with its zoom when the user comes back, and stores no old picture before', async () => {
  const device = await startDevice();
  onTestFinished(() => device.stop());
  // The zoom needs a permission of its own.
  const { targetInfo } = await cdp().send('Target.getTargetInfo');
  await cdp().send('Browser.setPermission', {
    permission: { name: 'camera', panTiltZoom: true },
    setting: 'granted',
    origin: location.origin,
    browserContextId: targetInfo.browserContextId,
  });
  const onPictureTaken = vi.fn();
  await openCamera({ onPictureTaken });
  await page.getByRole('slider', { name: 'Zoom' }).fill('20');
  const shown = document.querySelector('video') as HTMLVideoElement;
  // Looks the track up anew each time, since the screen may have put another stream into the video
  // by then.
  const getTrack = () => (shown.srcObject as MediaStream | null)?.getVideoTracks()[0];
  // Some browsers pause the picture of an app that was left, and others take its camera away.
  for (const stop of [() => shown.pause(), () => getTrack()?.stop()]) {
    device.tell('onAppStateChange', 'background');
    stop();
    // Pressed while the app is in the background and the picture stands still. A photo taken now
    // would show what was there before the user left.
    await shutter.click();
    device.tell('onAppStateChange', 'active');
    // Gives false until the video plays again, so the poll goes on until there is a running track
    // with the earlier zoom.
    await expect.poll(() => !shown.paused && getTrack()?.getSettings()).toMatchObject({ zoom: 20 });
    expect(onPictureTaken).not.toHaveBeenCalled();
  }
  // The picture may take a moment to come.
  const press = () => (shutter.query() as HTMLElement | null)?.click();
  // `press` returns undefined, so each round presses and then reads the count. Once the button has
  // gone, it does nothing.
  await expect.poll(() => press() ?? onPictureTaken.mock.calls.length).toBe(1);
});
