/** How bright a colour ("#627801") looks, from 0 to 1. */
function findBrightness(colour: string) {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map(
    start => (Number.parseInt(colour.slice(start, start + 2), 16) / 255) ** 2.2,
  );
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** Whether letters on this colour are easier to read in black than in white. */
export const isLight = (colour: string) => findBrightness(colour) > 0.18;

const white = '#ffffff';
const black = '#000000';

/** Whether letters can be told from their ground. White on the gold of Excel's headings just can. */
function isReadable(letters: string, ground: string) {
  const [dark = 0, light = 0] = [letters, ground].map(findBrightness).sort((a, b) => a - b);
  return (light + 0.05) / (dark + 0.05) > 1.6;
}

let canvas: CanvasRenderingContext2D | undefined;

/** The colour that is seen where the second one lies over the first. One that the browser doesn't know changes nothing. */
function cover(below: string, colour: string) {
  canvas ??= document
    .createElement('canvas')
    .getContext('2d', { willReadFrequently: true }) as CanvasRenderingContext2D;
  canvas.fillStyle = below;
  canvas.fillRect(0, 0, 1, 1);
  canvas.fillStyle = colour;
  if (canvas.fillStyle.startsWith('#')) return canvas.fillStyle;
  // It isn't opaque, or written in another way.
  canvas.fillRect(0, 0, 1, 1);
  const [red = 0, green = 0, blue = 0] = canvas.getImageData(0, 0, 1, 1).data;
  return `#${((1 << 24) | (red << 16) | (green << 8) | blue).toString(16).slice(1)}`;
}

/** Old documents leave out the "#". */
const addHash = (colour: string | null) => colour?.replace(/^[\da-f]{6}$/i, '#$&') ?? '';

/**
 * Keeps the letters of rich text readable on the grounds that it brings. Black ones get white on dark grounds, as in Word.
 * Those that can't be told from their ground get black or white, since the ground for which they were chosen was a picture,
 * or wasn't copied with them.
 */
export function keepReadable(text: Element, below = white, around = black) {
  for (const part of text.children as HTMLCollectionOf<HTMLElement>) {
    const { style } = part;
    style.color ||= addHash(part.getAttribute('color'));
    style.backgroundColor ||= addHash(part.getAttribute('bgcolor'));
    part.removeAttribute('bgcolor');
    const ground = cover(below, style.backgroundColor);
    const wanted = cover(around, style.color);
    const letters = wanted !== black && isReadable(wanted, ground) ? wanted : isLight(ground) ? black : white;
    if (ground !== below || (style.color && letters !== wanted)) style.color = letters;
    style.backgroundColor = ground === below ? '' : ground;
    keepReadable(part, ground, wanted);
  }
}
