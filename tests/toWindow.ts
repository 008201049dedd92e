/** Where a point lies in the browser's window. Tests of screens run in a frame, which is scaled down to fit into it. */
export function toWindow(x: number, y: number) {
  const frame = (window.frameElement as Element).getBoundingClientRect();
  const scale = frame.width / innerWidth;
  return { x: frame.left + x * scale, y: frame.top + y * scale };
}
