import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { watchAppState } from '../appState';
import { readContent } from '../chooseFiles';
import { getScale, type Picture, type PictureSettings, writePicture } from '../pictures/preparePicture';

/** Loads the library that reads codes. */
const loadCodes = () => import('./codes');

export interface CameraHandle {
  /** Whether the camera shows what is before it now, and not an old picture. */
  isRunning(): boolean;
  /** Takes a JPEG picture. */
  takePicture(settings: PictureSettings): Promise<Picture>;
}

/** What a camera can do besides taking pictures. */
export interface CameraFeatures {
  hasLight: boolean;
  zoom?: { min: number; max: number; step: number };
}

interface CameraProps {
  ref?: Ref<CameraHandle>;
  isLit?: boolean;
  zoom?: number;
  /** Called once the camera shows its picture, and whenever it has started again. */
  onReady?: (features: CameraFeatures) => void;
  /** Called if the camera can't be used. */
  onError?: (failure: unknown) => void;
  /** Receives the text of the first code that the camera sees. Without it the camera reads no codes. */
  onCode?: (code: string) => void;
}

/** These belong to the browsers' cameras, but not yet to the types of TypeScript. */
type Capabilities = MediaTrackCapabilities & {
  torch?: boolean;
  /** Safari tells no step. */
  zoom?: { min: number; max: number; step?: number };
};

const readCapabilities = (track: MediaStreamTrack): Capabilities => track.getCapabilities?.() ?? {};

/**
 * Shows what the camera on the back of the device sees. The camera is on only while this component is shown and the user has
 * the app open. Browsers stop the picture of a page that isn't visible, and not all of them let it go on afterwards. So the
 * camera starts again when the user comes back.
 */
export function Camera({ ref, isLit = false, zoom, ...handlers }: CameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [track, setTrack] = useState<MediaStreamTrack>();
  const onReady = useEffectEvent((features: CameraFeatures) => handlers.onReady?.(features));
  const onError = useEffectEvent((failure: unknown) => handlers.onError?.(failure));
  const onCode = useEffectEvent((code: string) => handlers.onCode?.(code));

  useEffect(() => {
    let ending = new AbortController();
    function start() {
      const { signal } = ending;
      const shown = video.current as HTMLVideoElement;
      const tell = (failure: unknown) => signal.aborted || onError(failure);
      startCamera(shown, signal)
        .then(track => {
          signal.throwIfAborted();
          const { torch = false, zoom } = readCapabilities(track);
          track.onended = () => tell(new Error('Something else has taken the camera.'));
          // Browsers can also pause the picture of a page that stays visible, such as during a call.
          shown.addEventListener('pause', () => shown.play().catch(tell), { signal });
          setTrack(track);
          onReady({ hasLight: torch, zoom: zoom && { ...zoom, step: zoom.step || 0.1 } });
        })
        .catch(tell);
    }
    start();
    const stopWatching = watchAppState(state => {
      ending.abort();
      ending = new AbortController();
      if (state === 'active') start();
    });
    return () => {
      stopWatching();
      ending.abort();
    };
  }, []);

  useEffect(() => {
    if (!track) return;
    // A camera without a light would ignore the zoom as well.
    const wanted = { ...(readCapabilities(track).torch && { torch: isLit }), ...(zoom && { zoom }) };
    track.applyConstraints({ advanced: [wanted as MediaTrackConstraintSet] }).catch(() => undefined);
  }, [track, isLit, zoom]);

  const readsCodes = Boolean(handlers.onCode && track);
  useEffect(() => {
    if (!readsCodes) return;
    const ending = new AbortController();
    findCode(video.current as HTMLVideoElement, ending.signal)
      .then(code => code && onCode(code))
      .catch(failure => ending.signal.aborted || onError(failure));
    return () => ending.abort();
  }, [readsCodes]);

  useImperativeHandle(ref, () => ({
    isRunning: () => track?.readyState === 'live' && !track.muted && video.current?.paused === false,
    async takePicture(settings) {
      const shown = video.current as HTMLVideoElement;
      const width = shown.videoWidth * getScale(shown.videoWidth, shown.videoHeight, settings);
      const taken = await writePicture(shown, width, 'image/jpeg', settings.quality);
      return { base64: await readContent(taken), type: taken.type, size: taken.size };
    },
  }));

  return (
    <video
      ref={video}
      muted
      playsInline
      aria-hidden
      style={{ position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'contain' }}
    />
  );
}

async function startCamera(video: HTMLVideoElement, signal: AbortSignal) {
  const wanted = { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1080 } };
  const stream = await navigator.mediaDevices.getUserMedia({ video: { ...wanted, ...(await getZoom()) } });
  const stop = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  // The screen may be closed before the camera has started.
  if (signal.aborted) stop();
  signal.throwIfAborted();
  signal.addEventListener('abort', () => {
    stop();
    // Otherwise the last picture would stay.
    video.srcObject = null;
  });
  video.srcObject = stream;
  await video.play();
  return stream.getVideoTracks()[0] as MediaStreamTrack;
}

/** Where zooming needs a permission of its own, a camera that is asked for its zoom would not start without it. */
async function getZoom(): Promise<MediaTrackConstraints & { zoom?: boolean }> {
  try {
    const name = { name: 'camera' as PermissionName, panTiltZoom: true };
    const { state } = await navigator.permissions.query(name);
    return state === 'granted' ? { zoom: true } : {};
  } catch {
    return {};
  }
}

/**
 * Looks for a code several times a second, as long as the camera shows a picture. Answers nothing if the signal is aborted
 * before.
 */
async function findCode(video: HTMLVideoElement, signal: AbortSignal): Promise<string | undefined> {
  const { startReading } = await loadCodes();
  const readCode = startReading();
  while (!signal.aborted) {
    const hasPicture = video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA;
    const code = hasPicture && (await readCode(video));
    if (signal.aborted) break;
    if (code) return code;
    await new Promise(resolve => setTimeout(resolve, 100));
  }
  return undefined;
}
