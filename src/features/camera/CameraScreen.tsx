/*
 * Shows the camera in an overlay, hands what it captures to the callbacks from the route's params
 * and then closes. The permission comes first: the camera is mounted only once it is granted, and
 * its `onReady` then supplies the features that the shutter waits for. Light and zoom are held
 * here because the controls change them and the camera applies them. While `isBusy` is set, the
 * shutter, the back button and the escape handler are all off, so a picture can be stored before
 * the screen goes.
 */
import { useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, Pressable } from '~/components';
import { pictureSettings } from '~/components/media/useNewPictures';
import { Alert } from '~/components/overlays/Alert';
import { Spinner } from '~/components/Spinner';
import { theme } from '~/components/theme';
import { usePermissions } from '~/components/usePermissions';
import { logFailure } from '~/core/log';
import { report } from '~/core/report';
import { Camera, type CameraFeatures, type CameraHandle } from '~/device/camera/Camera';
import { Overlay } from '~/headless/overlays/Overlay';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { PictureControls } from './PictureControls';

/** The camera, for a picture or a code. */
export function CameraScreen() {
  const { t } = useTranslation();
  const {
    mode = 'picture',
    settings = pictureSettings,
    onPictureTaken,
    onDataReceived,
  } = useRouteParams(ERoute.CAMERA);
  const leave = useLeave();
  const isAllowed = useIsAllowed(leave);
  const camera = useRef<CameraHandle>(null);
  // Stays undefined until the camera calls `onReady`. Until then the shutter is disabled and
  // `takePicture` returns at once.
  const [features, setFeatures] = useState<CameraFeatures>();
  const [isLit, setLit] = useState(false);
  // Undefined until the user moves the slider, which shows the camera's minimum in the meantime.
  const [zoom, setZoom] = useState<number>();
  const [isBusy, setBusy] = useState(false);

  async function takePicture() {
    if (!features || !camera.current?.isRunning()) return;
    setBusy(true);
    try {
      // The callback is awaited too, so a failure to store the picture ends in the same `catch` as
      // a failure to take it, and the screen closes only after both have worked.
      await onPictureTaken?.(await camera.current.takePicture(settings));
      leave();
    } catch (failure) {
      logFailure('Cannot keep the picture: ', failure);
      report('error', 'screens:Error.description');
      // Cleared only after a failure, so that the user can try again. After a success the controls
      // stay off while the screen closes.
      setBusy(false);
    }
  }
  function receiveCode(code: string) {
    setBusy(true);
    onDataReceived?.(code);
    leave();
  }
  // Unlike a failed picture, which leaves the screen open for another try, a failed camera closes
  // it and the alert explains why.
  function tellFailure(failure: unknown) {
    logFailure('Cannot use the camera: ', failure);
    leave();
    Alert.show({
      icon: 'error',
      title: 'commons:error',
      subtitle: 'components:Upload.cameraUnavailable',
      showCancel: false,
      onAccept: () => undefined,
    });
  }

  return (
    <Overlay
      label={t('components:Upload.camera')}
      // Whoever left before a photo is stored could save the form without it.
      onEscape={isBusy ? undefined : leave}
      style={styles.screen}
    >
      {isAllowed && (
        <Camera
          ref={camera}
          isLit={isLit}
          zoom={zoom}
          onReady={setFeatures}
          onError={tellFailure}
          onCode={onDataReceived && receiveCode}
        />
      )}
      {mode === 'picture' && (
        <PictureControls
          features={features}
          isLit={isLit}
          setLit={setLit}
          zoom={zoom}
          setZoom={setZoom}
          isBusy={isBusy}
          onShutter={takePicture}
        />
      )}
      {isBusy && (
        <View style={styles.busy}>
          <Spinner size="large" />
        </View>
      )}
      <Pressable
        role="button"
        aria-label={t('commons:back')}
        disabled={isBusy}
        onPress={leave}
        style={styles.back}
      >
        <TouchTarget />
        <Icon name="arrow-left" color="main" size={30} />
      </Pressable>
    </Overlay>
  );
}

/** Closes the camera, unless something else has closed it already. */
function useLeave() {
  const navigation = useNavigation();
  const { key } = useRoute();
  return () => {
    // Several paths can call this late. If the user goes back while the permission is still being
    // asked for and then refuses it, `leave` runs a second time; without the look for this route's
    // key, `goBack` would then close the screen underneath.
    if (navigation.getState().routes.some(route => route.key === key)) navigation.goBack();
  };
}

/** Asks for the permission to use the camera. Without it the screen closes. */
function useIsAllowed(leave: () => void) {
  const { check } = usePermissions({ android: 'camera', ios: 'camera' });
  // Starts as false, so no camera is mounted while the answer is pending.
  const [isAllowed, setAllowed] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the user is asked once
  useEffect(() => {
    check().then(isAllowed => (isAllowed ? setAllowed(true) : leave()));
  }, []);
  return isAllowed;
}

const styles = StyleSheet.create({
  // A double press on the button would mark everything.
  screen: { backgroundColor: theme.colors.black, userSelect: 'none' },
  busy: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.utils.hexToRGBA('black', 80),
  },
  back: { position: 'absolute', top: 20, left: 20 },
});
