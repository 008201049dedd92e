/** On iPads the library for drawings hears touches in place of pointers. It finds out in the same way. */
export const hearsTouches = () => /Macintosh/.test(navigator.userAgent) && 'ontouchstart' in document;

/** Only Safari tells what touches the screen. */
const isPen = ({ touchType }: Touch & { touchType?: string }) => touchType === 'stylus';

/**
 * Lets people draw with a finger or a pen while a hand lies on the canvas. The library stops drawing as soon as there is a second
 * touch. So it gets the touch that draws as the events of a mouse, and ignores all touches until these end. Call this before the
 * library listens to the canvas, or it takes the touch itself. `replaceTouch` is called before each stroke: it gives up the one that
 * the hand has begun before the pen.
 */
export function followTouch(canvas: HTMLCanvasElement, replaceTouch: () => void, signal: AbortSignal) {
  let drawing: Touch | undefined;
  /** The last move of a pointer on the canvas, until the touch has moved, too. */
  let lastMove: PointerEvent | undefined;

  function begin(touch: Touch, timeStamp: number) {
    if (drawing && (isPen(drawing) || !isPen(touch))) return;
    replaceTouch();
    drawing = touch;
    lastMove = undefined;
    const pressed = toMouse('mousedown', touch, 1);
    // The page may have been busy since the press.
    Object.defineProperty(pressed, 'timeStamp', { value: timeStamp });
    canvas.dispatchEvent(pressed);
  }
  function move(touch: Touch) {
    for (const place of [...findJoined(touch, lastMove), touch])
      dispatchEvent(toMouse('mousemove', place, 1));
    // Each move is drawn once.
    lastMove = undefined;
  }
  function end(touch: Touch, isBrokenOff: boolean) {
    drawing = undefined;
    // A move without a pressed button breaks the stroke off.
    if (isBrokenOff) dispatchEvent(toMouse('mousemove', touch));
    dispatchEvent(toMouse('mouseup', touch));
  }
  function hear(event: TouchEvent) {
    const { type, timeStamp, changedTouches } = event;
    // The browser would otherwise send events of a mouse itself.
    event.preventDefault();
    for (const touch of changedTouches) {
      if (type === 'touchstart') begin(touch, timeStamp);
      else if (touch.identifier !== drawing?.identifier) continue;
      else if (type === 'touchmove') move(touch);
      else end(touch, type === 'touchcancel');
    }
  }
  for (const type of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const)
    canvas.addEventListener(type, hear, { passive: false, signal });
  const noteMove = (event: PointerEvent) => {
    lastMove = event;
  };
  canvas.addEventListener('pointermove', noteMove, { signal });
}

/** A real event of a mouse would cut off the fractions of the place, and the signature would get steps. */
const toMouse = (type: string, { clientX, clientY }: Touch | PointerEvent, buttons = 0) =>
  Object.assign(new Event(type), { clientX, clientY, buttons });

/**
 * Touches don't tell their joined moves. The last move of a pointer does. It could be that of another finger or of an earlier
 * touch, so it only counts if it ends where the touch is. They can differ by a point, since browsers round some of these places.
 */
function findJoined({ clientX, clientY }: Touch, move?: PointerEvent) {
  const joined = move?.getCoalescedEvents?.() ?? [];
  const last = joined.pop();
  const isOther = !last || Math.abs(last.clientX - clientX) > 1 || Math.abs(last.clientY - clientY) > 1;
  return isOther ? [] : joined;
}
