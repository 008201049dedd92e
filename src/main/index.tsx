import { useEffect, useState } from 'react';
import { combineProviders } from '~/app/combineProviders';
import { ErrorBoundary } from '~/components/ErrorBoundary';
import { Alert } from '~/components/overlays/Alert';
import { Modal } from '~/components/overlays/Modal';
import { offerRestart } from '~/core/offerRestart';
import { watchHostEnd } from '~/device/hostEnd';
import { closeSplash } from '~/device/splash';
import { CorvaneProvider } from '~/kit';
import { LoadingAuth, type Phase } from './LoadingAuth';
import { SyncScreen } from './SyncScreen';
import { updateAndStart } from './updateAndStart';

const Providers = combineProviders([[ErrorBoundary], [CorvaneProvider]]);

/** For how many milliseconds the splash screen stays before the start-up's own screen tells what happens. */
const PATIENCE = 1000;

/**
 * The root of the start-up bundle, which updates the app and starts it. Most starts are so quick that it never shows
 * anything. If it fails, a screen lets the user try again.
 */
export default function MainBundleRoot() {
  const [phase, setPhase] = useState<Phase>('authentication');
  const [isSlow, setSlow] = useState(false);
  const [failure, setFailure] = useState<{ isTold: boolean }>();

  useEffect(() => {
    const timer = setTimeout(setSlow, PATIENCE, true);
    updateAndStart(setPhase).then(
      isStarted => isStarted || setFailure({ isTold: true }),
      () => setFailure({ isTold: false }),
    );
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => watchHostEnd(offerRestart), []);
  const isShown = isSlow || !!failure;
  useEffect(() => {
    if (isShown) closeSplash();
  }, [isShown]);

  return (
    isShown && (
      <Providers>
        {failure ? <SyncScreen {...failure} /> : <LoadingAuth phase={phase} />}
        <Alert />
        <Modal />
      </Providers>
    )
  );
}
