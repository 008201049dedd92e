import SignaturePad, { type PointGroup, type SignatureEvent } from 'signature_pad';
import { followTouch, hearsTouches } from './touches';

export type Stroke = PointGroup;

interface Size {
  width: number;
  height: number;
}

interface Pen {
  color: string;
  /** In points of the screen. */
  width: number;
}

/**
 * Many users press twice. If the first press has opened a canvas, or closed a dialog over it, the second one would leave a dot
 * on it. So dots don't count for this time after that, in milliseconds. In a press, a finger rolls by up to this distance, in
 * points.
 */
const SECOND_PRESS = { time: 500, distance: 10 };

/** iPhones write no pictures with more than 16,777,216 pixels. */
const MAX_PIXELS = 16_000_000;

/**
 * The style of a ground for black strokes. Chrome on Android and the contrast themes of Windows can darken the page, but not what
 * is drawn on a canvas.
 */
export const lightGround: object = { colorScheme: 'only light', forcedColorAdjust: 'none' };

/**
 * The strokes that a user draws on a canvas. They don't depend on the canvas: it may change its size or be replaced, for
 * example when the device is turned, and shows them all again.
 */
export function createDrawing() {
  let strokes: Stroke[] = [];
  let pad: SignaturePad | undefined;
  let size: Size = { width: 1, height: 1 };
  /** The size of the area to which the strokes' coordinates refer. */
  let area: Size | undefined;
  /**
   * When the canvas has appeared, or something else was pressed since, by the clock of events. Infinite while the canvas is
   * hidden.
   */
  let shownAt = Infinity;

  /** The factor from the strokes' coordinates to the present canvas, so that all of them fit on it. */
  const getFactor = () => (area ? Math.min(size.width / area.width, size.height / area.height) : 1);

  /** Shows all strokes, and the one that the user has begun, if it is given. */
  function redraw(begun: Stroke[] = []) {
    pad?.clear();
    pad?.fromData([...strokes.map(enlarge(getFactor())), ...begun]);
  }
  /** Gives the canvas this size, which empties it, and shows all strokes again, also one that is still being drawn. */
  function prepare(canvas: HTMLCanvasElement, changed: Size) {
    const begun = pad?.toData().slice(strokes.length);
    const before = getFactor();
    size = changed;
    canvas.width = size.width * devicePixelRatio;
    canvas.height = size.height * devicePixelRatio;
    canvas.getContext('2d')?.scale(devicePixelRatio, devicePixelRatio);
    redraw(begun?.map(enlarge(getFactor() / before)));
  }
  function change(changed: Stroke[]) {
    strokes = changed;
    redraw();
  }

  return {
    /** Draws on a canvas from now on. Answers a function that ends this. */
    attach(canvas: HTMLCanvasElement, onStart: () => void, onEnd: () => void) {
      const stop = new AbortController();
      const { signal } = stop;
      /** Gives up the present stroke. Who draws with a pen often lays the hand on the canvas first. */
      const replaceTouch = () => {
        if (attached.toData().length === strokes.length) return;
        attached.off();
        attached.on();
        redraw();
      };
      const notePen = ({ pointerType }: PointerEvent) => pointerType === 'pen' && replaceTouch();
      canvas.addEventListener('pointerdown', notePen, { capture: true, signal });
      // Chrome would take a quick stroke for a fling, and the next press would only stop that.
      canvas.addEventListener('touchmove', event => event.preventDefault(), { passive: false, signal });
      // Browsers give a touch to the nearest button, unless the element below the finger hears clicks, too.
      canvas.addEventListener('click', () => undefined, { signal });
      if (hearsTouches()) followTouch(canvas, replaceTouch, signal);
      const attached = new SignaturePad(canvas, { minDistance: 2, throttle: 0 });
      pad = attached;
      let isSoon = false;
      // A device short of memory ends the browser's graphics process, for example while another app is open. Afterwards the
      // canvas is empty.
      canvas.addEventListener('contextrestored', () => prepare(canvas, size), { signal });
      attached.addEventListener('beginStroke', begun => {
        const { event } = (begun as CustomEvent<SignatureEvent>).detail;
        isSoon = event.timeStamp - shownAt < SECOND_PRESS.time;
        area ??= size;
        onStart();
      });
      attached.addEventListener('beforeUpdateStroke', update =>
        addJoinedMoves((update as CustomEvent<SignatureEvent>).detail.event),
      );
      attached.addEventListener('endStroke', ended => {
        // Some systems recognise a hand, and break its touch off.
        const isBrokenOff = !(ended as CustomEvent<SignatureEvent>).detail.type.endsWith('up');
        const drawn = attached.toData().at(-1);
        const factor = getFactor();
        area = { width: size.width / factor, height: size.height / factor };
        if (drawn && (isSoon || isBrokenOff) && isDot(drawn)) redraw();
        else if (drawn) strokes = [...strokes, enlarge(1 / factor)(drawn)];
        onEnd();
      });
      const notePress = ({ target, timeStamp }: Event) => {
        // A stroke that ends outside the canvas counts as a click, too, on the element around it.
        if (!(target as Element).contains(canvas)) shownAt = Math.max(shownAt, timeStamp);
      };
      addEventListener('click', notePress, { capture: true, signal });
      redraw();
      return () => {
        stop.abort();
        attached.off();
        pad = undefined;
      };
    },

    hide() {
      shownAt = Infinity;
    },

    resize(canvas: HTMLCanvasElement, changed: Size) {
      shownAt = Math.min(shownAt, performance.now());
      prepare(canvas, changed);
    },

    setPen({ color, width }: Pen) {
      // The library takes radii.
      if (pad) Object.assign(pad, { penColor: color, minWidth: width / 2, maxWidth: width / 2 });
    },

    getStrokes: () => strokes,
    add: (stroke: Stroke) => change([...strokes, stroke]),
    undo: () => change(strokes.slice(0, -1)),
    clear: () => change([]),

    /**
     * The strokes, over the picture if there is one, as a data address. The size is that of the picture or of the screen, up
     * to `MAX_PIXELS`. Undefined if the browser can't write the picture, for example because it has no memory left.
     */
    toPicture(type: string, image?: HTMLImageElement, keepsSize = true): string | undefined {
      const fullWidth = (keepsSize && image?.naturalWidth) || 2 * size.width;
      const width = Math.min(fullWidth, Math.sqrt((MAX_PIXELS * size.width) / size.height));
      const output = document.createElement('canvas');
      output.width = Math.round(width);
      const height = Math.round((width * size.height) / size.width);
      output.height = Math.min(height, Math.floor(MAX_PIXELS / output.width));
      const context = output.getContext('2d');
      if (!context) return undefined;
      // A JPEG file has no transparent parts. Without a background these would become black.
      const isOpaque = type === 'image/jpeg';
      const pad = new SignaturePad(output, { backgroundColor: isOpaque ? 'white' : undefined });
      if (image) context.drawImage(image, 0, 0, output.width, output.height);
      pad.fromData(strokes.map(enlarge((getFactor() * width) / size.width)), { clear: false });
      pad.off();
      const written = output.toDataURL(type);
      // A browser that has written nothing answers "data:,".
      return written.startsWith('data:image/') ? written : undefined;
    },
  };
}

/**
 * While the page is busy, the browser joins the moves of a pointer into one event, and the library draws only to the last one.
 * So it first gets the others. They go to the window, where it listens, and not to the canvas, where gestures would take part.
 */
function addJoinedMoves(event: SignatureEvent['event']) {
  // Older browsers lack this, and so do touches and pages without HTTPS.
  if (!('getCoalescedEvents' in event)) return;
  // By these the library recognises the pointer that draws. In Chrome, the joined moves lack the id of the device.
  const { pointerId, persistentDeviceId, buttons } = event;
  for (const { clientX, clientY, pressure } of event.getCoalescedEvents().slice(0, -1)) {
    const move = { pointerId, persistentDeviceId, buttons, clientX, clientY, pressure };
    dispatchEvent(new PointerEvent('pointermove', move));
  }
}

const isDot = ({ points: [first, ...rest] }: Stroke) =>
  rest.every(({ x, y }) => first && Math.hypot(x - first.x, y - first.y) <= SECOND_PRESS.distance);

const enlarge =
  (factor: number) =>
  (stroke: Stroke): Stroke => ({
    ...stroke,
    minWidth: stroke.minWidth * factor,
    maxWidth: stroke.maxWidth * factor,
    points: stroke.points.map(point => ({ ...point, x: point.x * factor, y: point.y * factor })),
  });
