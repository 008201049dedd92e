/** Draws a line on the canvas with this name, between two points that are given as parts of its width and height. */
export function draw(canvas: Element, from: [number, number], to: [number, number]) {
  const { left, top, width, height } = canvas.getBoundingClientRect();
  const send = (type: string, target: EventTarget, part: number) => {
    const [x = 0, y = 0] = from.map((start, axis) => start + ((to[axis] ?? 0) - start) * part);
    const place = { clientX: left + x * width, clientY: top + y * height };
    const isOver = type === 'pointerup';
    target.dispatchEvent(
      new PointerEvent(type, {
        ...place,
        pointerId: 1,
        buttons: isOver ? 0 : 1,
        bubbles: true,
        cancelable: true,
      }),
    );
  };
  send('pointerdown', canvas, 0);
  for (let step = 1; step <= 10; step++) send('pointermove', window, step / 10);
  send('pointerup', window, 1);
}
