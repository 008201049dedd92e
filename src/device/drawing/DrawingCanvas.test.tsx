/*
 * Draws on a rendered canvas with events made by hand, and checks the strokes that its handle
 * reports and the colours of the resulting pixels. Those are read from the exported picture, from
 * the canvas itself, or from both. Places in pictures are fractions of the size, so that the same
 * check holds at any resolution. The tests for pens and joined moves count in points instead, on a
 * pad of 200 by 200.
 */
import { createRef } from 'react';
import { View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Button } from '~/components';
import { draw } from '~tests/draw';
import { show } from '~tests/show';
import { DrawingCanvas, type DrawingHandle } from './DrawingCanvas';

function paintBlue(width: number, height: number) {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  const context = canvas.getContext('2d');
  if (context) context.fillStyle = 'blue';
  context?.fillRect(0, 0, width, height);
  return canvas.toDataURL('image/png');
}

/** The size of a picture, and its colours at some places. */
async function look(picture: string, ...places: [number, number][]) {
  const image = new Image();
  image.src = picture;
  // The size is 0 and nothing can be drawn until the picture is decoded.
  await image.decode();
  const { width, height } = image;
  const context = new OffscreenCanvas(width, height).getContext('2d');
  context?.drawImage(image, 0, 0);
  // Each channel becomes 1 above 128 and else 0, so that soft edges and the losses of JPEG don't
  // matter. Opaque red, 255 0 0 255, gives "1001".
  const colours = places.map(([x, y]) =>
    [...(context?.getImageData(x * width, y * height, 1, 1).data ?? [])]
      .map(part => (part > 128 ? 1 : 0))
      .join(''),
  );
  return { width, height, colours };
}

/**
 * The digits stand for red, green, blue and opacity. So a clear pixel, "0000", can be told from a
 * black one, "0001".
 */
const [CLEAR, RED, BLUE, WHITE] = ['0000', '1001', '0011', '1111'];

test('strokes lie on the picture in its own size, and come along when the device is turned', async () => {
  const handle = createRef<DrawingHandle>();
  const picture = paintBlue(900, 300);
  const onLoad = vi.fn();
  const render = (width: number) => (
    <View style={{ width, height: 200 }}>
      <DrawingCanvas
        ref={handle}
        picture={picture}
        color="red"
        strokeWidth={6}
        label="Pump"
        onLoad={onLoad}
      />
    </View>
  );
  const update = show(render(300));
  await expect.poll(() => onLoad.mock.calls.length).toBe(1);
  // Without strokes, the very same picture must come back, and not a newly written copy.
  expect(handle.current?.toPicture('image/png')).toBe(picture);

  const canvas = page.getByRole('img', { name: 'Pump' }).element();
  draw(canvas, [0.1, 0.5], [0.4, 0.5]);
  update(render(150));
  // The new size only arrives with the layout. A stroke drawn before would still be measured by
  // the old one.
  await expect.poll(() => canvas.clientWidth).toBe(150);
  draw(canvas, [0.6, 0.5], [0.9, 0.5]);
  update(render(300));
  await expect.poll(() => canvas.clientWidth).toBe(300);
  const drawn = handle.current?.toPicture('image/png') ?? '';
  // In the picture's own pixels, the first stroke goes from 90 to 360 and the second from 540 to
  // 810, though that one was drawn at half the size. So 180 and 720 are red, and 450 between them
  // is still blue.
  expect(await look(drawn, [0.2, 0.5], [0.8, 0.5], [0.5, 0.5])).toEqual({
    width: 900,
    height: 300,
    colours: [RED, RED, BLUE],
  });
  handle.current?.undo();
  expect(handle.current?.getStrokes()).toHaveLength(1);
});

// JPEG knows no transparency, and a canvas writes clear pixels to it as black. So this ground has
// to be white, while that of a PNG stays clear.
test.each([
  ['image/png', CLEAR],
  ['image/jpg', WHITE],
])('a drawing without a picture has its right ground as %s', async (type, ground) => {
  const handle = createRef<DrawingHandle>();
  show(
    <View style={{ width: 300, height: 200 }}>
      <DrawingCanvas ref={handle} color="red" strokeWidth={8} label="Sign" />
    </View>,
  );
  await expect.element(page.getByRole('img', { name: 'Sign' })).toBeVisible();
  draw(page.getByRole('img', { name: 'Sign' }).element(), [0.2, 0.5], [0.8, 0.5]);
  const drawn = await look(handle.current?.toPicture(type) ?? '', [0.5, 0.5], [0.1, 0.1]);
  expect(drawn.colours).toEqual([RED, ground]);
});

test('the second press on what has opened or uncovered a canvas leaves no dot on it, but later dots stay', async () => {
  let drawing: DrawingHandle | null = null;
  const canvas = () => document.querySelector('canvas') as HTMLCanvasElement;
  const hasInk = () =>
    canvas().getContext('2d')?.getImageData(0, 0, canvas().width, canvas().height).data.some(Boolean);
  /** Presses with a finger that rolls by so many points. Answers how many strokes there are. */
  function press(roll: number) {
    // The canvas is 300 points wide, so this turns points into the fractions that the helper
    // takes.
    draw(canvas(), [0.5, 0.5], [0.5 + roll / 300, 0.5]);
    return drawing?.getStrokes().length;
  }
  const atOnce: unknown[] = [];
  // React calls this as soon as the canvas is in the page, so these presses come at the earliest
  // possible moment. On removal it gets null, and then nothing is pressed.
  function open(opened: DrawingHandle | null) {
    drawing = opened;
    // A dot and a roll of 9 points are ignored and leave no ink, but 15 points are a stroke, even
    // this early.
    if (opened) atOnce.push(press(0), press(9), hasInk(), press(15));
  }
  show(
    <View>
      <Button label="Close" />
      <View style={{ width: 300, height: 200 }}>
        <DrawingCanvas ref={open} />
      </View>
    </View>,
  );
  await expect.poll(() => atOnce).toEqual([0, 0, false, 1]);
  // Each attempt presses again. Ignored dots leave the count at 1, and the first one that stays
  // makes it 2, which ends the waiting.
  await expect.poll(() => press(0)).toBe(2);

  // A closed step of a form keeps its canvas, and shows it again.
  const step = canvas().parentElement?.parentElement as HTMLElement;
  step.style.display = 'none';
  // The step must stay hidden for a whole frame. If it were shown again at once, the browser would
  // never have laid out the page without it.
  await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)));
  step.style.display = '';
  expect(press(0)).toBe(2);

  await expect.poll(() => press(0)).toBe(3);
  // A stroke has ended beside the canvas.
  document.body.click();
  // A click beside the canvas alone doesn't make it ignore the next dot, so the count rises from 3
  // to 4. After the click on a button below, it stays at 4.
  expect(press(0)).toBe(4);
  // This could have closed a dialog over the canvas.
  (document.querySelector('button') as HTMLElement).click();
  expect(press(0)).toBe(4);
});

test('all strokes stay if the canvas changes its size or loses its content while one is drawn', async () => {
  vi.stubGlobal('devicePixelRatio', 2);
  onTestFinished(() => void vi.unstubAllGlobals());
  const handle = createRef<DrawingHandle>();
  const render = (width: number, height: number) => (
    <View style={{ width, height }}>
      <DrawingCanvas ref={handle} color="red" strokeWidth={8} label="Sign" />
    </View>
  );
  const update = show(render(300, 200));
  await expect.element(page.getByRole('img', { name: 'Sign' })).toBeVisible();
  const canvas = page.getByRole('img', { name: 'Sign' }).element() as HTMLCanvasElement;
  async function drawLine(y: number, interrupt: () => unknown) {
    const { left, top } = canvas.getBoundingClientRect();
    const send = (type: string, x: number) => {
      // The size is read for each event, since it can change within a stroke. After the shrinking,
      // 0.5 means 75 points and no longer 150.
      const place = { clientX: left + x * canvas.clientWidth, clientY: top + y * canvas.clientHeight };
      const buttons = type === 'pointerup' ? 0 : 1;
      canvas.dispatchEvent(new PointerEvent(type, { ...place, buttons, pointerId: 1, bubbles: true }));
    };
    send('pointerdown', 0.1);
    for (const x of [0.2, 0.3, 0.4]) send('pointermove', x);
    // The interruption falls between 0.4 and 0.5, while the pointer is still down.
    await interrupt();
    for (const x of [0.5, 0.7, 0.9]) send('pointermove', x);
    send('pointerup', 0.9);
  }
  await drawLine(0.2, () => {
    update(render(150, 100));
    // 150 points at a pixel ratio of 2 make 300 pixels, where there were 600 before. A canvas
    // loses its content when its size is set, so the finished part of the stroke has to be painted
    // again.
    return expect.poll(() => canvas.width).toBe(300);
  });
  await drawLine(0.8, () => {
    // The browser does the same after its graphics process has ended.
    canvas.getContext('2d')?.reset();
    canvas.dispatchEvent(new Event('contextrestored'));
  });

  // In each row, 0.2 was drawn before the interruption, 0.45 lies across it, and 0.8 came after
  // it. The row at 0.5 has no stroke and must stay clear.
  const places: [number, number][] = [0.2, 0.5, 0.8].flatMap(y => [0.2, 0.45, 0.8].map(x => [x, y]));
  const colours = [RED, CLEAR, RED].flatMap(colour => [colour, colour, colour]);
  expect((await look(canvas.toDataURL(), ...places)).colours).toEqual(colours);
  expect((await look(handle.current?.toPicture('image/png') ?? '', ...places)).colours).toEqual(colours);
  // An interruption mustn't split a stroke in two either.
  expect(handle.current?.getStrokes()).toHaveLength(2);
});

async function showPad() {
  const handle = createRef<DrawingHandle>();
  show(
    <View style={{ width: 200, height: 200 }}>
      <DrawingCanvas ref={handle} label="Sign" />
    </View>,
  );
  await expect.element(page.getByRole('img', { name: 'Sign' })).toBeVisible();
  const canvas = page.getByRole('img', { name: 'Sign' }).element() as HTMLCanvasElement;
  const { left, top } = canvas.getBoundingClientRect();
  return { handle, canvas, left, top };
}

function imitateIPad() {
  // Safari there names itself like this.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Macintosh');
  // The name alone would also fit a Mac, so the page must seem to know touches as well. Here null
  // adds the property without a listener.
  for (const target of [window, document]) Object.assign(target, { ontouchstart: null });
  onTestFinished(() => {
    vi.restoreAllMocks();
    // Restoring the mocks only brings back the name. These properties would otherwise stay for the
    // tests that follow.
    for (const target of [window, document]) Reflect.deleteProperty(target, 'ontouchstart');
  });
}

/**
 * Each of these serves both kinds of events: the touch takes the identifier and its type, and the
 * pointer event takes the other type and the identifier as its id.
 */
const hand = { identifier: 1, touchType: 'direct', pointerType: 'touch' };
const pen = { identifier: 2, touchType: 'stylus', pointerType: 'pen' };
/** The other hand holds the device, beside the canvas. */
const otherHand = { ...hand, identifier: 3 };

test.each(['Windows', 'an iPad'])('on %s, a pen draws beside a hand that lay there first', async system => {
  if (system !== 'Windows') imitateIPad();
  const { handle, canvas, left, top } = await showPad();
  // What lies on the screen now. The same object stands for a touch from its start to its end, so
  // its moves don't add it twice.
  const touches = new Set<typeof hand>();
  /** Browsers tell of each touch twice. On iPads the second one counts. */
  function tell(pointer: string, touch: string, who: typeof hand, x: number, y: number) {
    const isOver = /up|cancel/.test(pointer);
    if (isOver) touches.delete(who);
    else touches.add(who);
    const common = { bubbles: true, cancelable: true };
    const target = who === otherHand ? document.body : canvas;
    const told = { ...who, clientX: left + x, clientY: top + y, target };
    // As in browsers, this list only holds touches that began on the same element. The hand beside
    // the canvas is therefore missing from those of the canvas, but is in the list of all touches.
    const targetTouches = [...touches].filter(other => (other === otherHand) === (who === otherHand));
    const lists = { changedTouches: [told], targetTouches, touches: [...touches] };
    target.dispatchEvent(
      new PointerEvent(pointer, { ...common, ...told, pointerId: who.identifier, buttons: isOver ? 0 : 1 }),
    );
    // A real touch event only takes real touches, so a plain event carries the lists. The answer
    // is false if a listener has prevented what the browser does by itself.
    const isFree = target.dispatchEvent(Object.assign(new Event(touch, common), lists));
    // Chrome would take a quick stroke for a fling, and ignore the next press.
    if (touch === 'touchmove') expect(isFree).toBe(who === otherHand);
  }
  tell('pointerdown', 'touchstart', otherHand, 150, 250);
  tell('pointerdown', 'touchstart', hand, 150, 150);
  // Both hands move while the pen is down. If their places were mixed in, a line would have more
  // than its two points.
  for (const y of [20, 60]) {
    tell('pointerdown', 'touchstart', pen, 20, y);
    tell('pointermove', 'touchmove', hand, 150, 100 + y);
    tell('pointermove', 'touchmove', otherHand, 150, 200 + y);
    tell('pointermove', 'touchmove', pen, 90, y);
    tell('pointerup', 'touchend', pen, 90, y);
  }
  tell('pointerup', 'touchend', hand, 150, 190);
  // The system finds out by itself that this is a hand.
  tell('pointerdown', 'touchstart', hand, 150, 150);
  tell('pointercancel', 'touchcancel', hand, 150, 150);

  const drawn = handle.current?.getStrokes().map(({ points }) => points.map(({ x, y }) => [x, y]));
  const lines = [20, 60].map(y => [20, 90].map(x => [x, y]));
  expect(drawn).toEqual(lines);
  // This is the place at 150, 150 where the hand was put down, so no ink of it may be left.
  expect((await look(canvas.toDataURL(), [0.75, 0.75])).colours).toEqual([CLEAR]);
});

test('on an iPad, the joined moves of a pointer are drawn once, if they end at the touch', async () => {
  imitateIPad();
  const { handle, canvas, left, top } = await showPad();
  const place = (x: number, y: number) => ({ clientX: left + x, clientY: top + y });
  function touch(type: string, x: number, y: number) {
    const changedTouches = [new Touch({ identifier: 1, target: canvas, ...place(x, y) })];
    // A finger that has been lifted is no longer among the touches, but still among the changed
    // ones.
    const touches = type === 'touchend' ? [] : changedTouches;
    canvas.dispatchEvent(
      new TouchEvent(type, { changedTouches, touches, targetTouches: touches, bubbles: true }),
    );
  }
  function move(...places: [number, number][]) {
    const coalescedEvents = places.map(([x, y]) => new PointerEvent('pointermove', place(x, y)));
    // The event itself has no place here, so the places can only come from the joined ones.
    canvas.dispatchEvent(new PointerEvent('pointermove', { coalescedEvents, bubbles: true }));
  }
  // These moves end exactly where the touch will start, but they came before it. So 90, 90 mustn't
  // get into the stroke.
  move([90, 90], [20, 20]);
  touch('touchstart', 20, 20);
  // The palm lies on the canvas, too.
  move([150, 150], [160, 160]);
  touch('touchmove', 20, 40);
  // The browser may round the places.
  move([20, 100], [20, 180], [100, 179.5]);
  // The joined moves end at 179.5 and the touch at 180, which is near enough to belong together.
  // The two places before are taken from the moves, and the last one from the touch.
  touch('touchmove', 100, 180);
  // This is just one point further, and the stroke below doesn't contain it.
  touch('touchmove', 101, 180);
  touch('touchmove', 180.5, 180.25);
  touch('touchend', 180.5, 180.25);
  const points = handle.current?.getStrokes()[0]?.points.map(({ x, y }) => [x, y]);
  expect(points).toEqual([
    [20, 20],
    [20, 40],
    [20, 100],
    [20, 180],
    [100, 180],
    [180.5, 180.25],
  ]);
});

test('a loop keeps its shape if the browser has joined its moves into one event', async () => {
  const handle = createRef<DrawingHandle>();
  show(
    <View style={{ width: 200, height: 200 }}>
      <DrawingCanvas ref={handle} color="red" strokeWidth={8} label="Sign" />
    </View>,
  );
  await expect.element(page.getByRole('img', { name: 'Sign' })).toBeVisible();
  const canvas = page.getByRole('img', { name: 'Sign' }).element();
  const { left, top } = canvas.getBoundingClientRect();
  /** Sends an event of the pointer with this id, which stands at the last of the places and has passed the others. */
  function send(type: string, id: number, ...places: [number, number][]) {
    const moves = places.map(([x, y]) => ({ clientX: left + 200 * x, clientY: top + 200 * y }));
    const common = { pointerId: id, buttons: type === 'pointerup' ? 0 : 1, bubbles: true, cancelable: true };
    const coalescedEvents = moves.map(move => new PointerEvent(type, { ...common, ...move }));
    // Only the joined event has the id of the device.
    const joined = { ...common, ...moves.at(-1), persistentDeviceId: 10 + id, coalescedEvents };
    canvas.dispatchEvent(new PointerEvent(type, joined));
  }
  const hear = vi.fn();
  document.addEventListener('pointermove', hear, true);
  // The 33 places make 32 steps, so the last one is the first again and the circle closes at 0.9,
  // 0.5.
  const loop = Array.from({ length: 33 }, (_, step): [number, number] => {
    const angle = (step / 32) * 2 * Math.PI;
    return [0.5 + 0.4 * Math.cos(angle), 0.5 + 0.4 * Math.sin(angle)];
  });
  send('pointerdown', 1, [0.9, 0.5]);
  // The palm lies on the canvas, too.
  send('pointermove', 2, [0.4, 0.5], [0.5, 0.5], [0.6, 0.5]);
  // The event itself stands where the stroke began. Without the joined moves, a mere dot would be
  // drawn.
  send('pointermove', 1, ...loop);
  send('pointerup', 1, [0.9, 0.5]);
  document.removeEventListener('pointermove', hear, true);

  const drawn = handle.current?.toPicture('image/png') ?? '';
  const { colours } = await look(drawn, [0.9, 0.5], [0.5, 0.9], [0.1, 0.5], [0.5, 0.1], [0.5, 0.5]);
  // The four red places lie on the circle. The middle is clear unless the palm's moves were drawn,
  // or the circle was crossed by a straight line.
  expect(colours).toEqual([RED, RED, RED, RED, CLEAR]);
  // One event came from the palm and one from the loop. More would mean that the joined moves had
  // been sent through the page one by one.
  expect(hear).toHaveBeenCalledTimes(2);
});

// The photo has 24 million pixels, and 4899 by 3265 are just under 16 million. The panorama is
// twice as wide but has 12 million, so a long side alone is no reason to scale.
test.each([
  ['a large photo is scaled to what iPhones can write', 6000, 4000, 4899, 3265],
  ['a panorama keeps its size', 12_000, 1000, 12_000, 1000],
])('%s', async (_, width, height, ...size) => {
  const handle = createRef<DrawingHandle>();
  const onLoad = vi.fn();
  show(
    <View style={{ width: 300, height: 200 }}>
      <DrawingCanvas
        ref={handle}
        picture={paintBlue(width, height)}
        color="red"
        strokeWidth={9}
        label="Roof"
        onLoad={onLoad}
      />
    </View>,
  );
  await expect.poll(() => onLoad.mock.calls.length).toBe(1);
  draw(page.getByRole('img', { name: 'Roof' }).element(), [0.2, 0.5], [0.8, 0.5]);
  // The second place is near the far corner. Blue there shows that the photo was scaled as a
  // whole, and not cut off.
  const drawn = await look(handle.current?.toPicture('image/png') ?? '', [0.5, 0.5], [0.9, 0.9]);
  expect(drawn).toEqual({ width: size[0], height: size[1], colours: [RED, BLUE] });
});
