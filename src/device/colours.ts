/** Whether letters on this colour ("#627801") are easier to read in black than in white. */
export function isLight(colour: string): boolean {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map(
    start => (Number.parseInt(colour.slice(start, start + 2), 16) / 255) ** 2.2,
  );
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > 0.18;
}

let context: CanvasRenderingContext2D | null = null;

/** Writes "yellow" and "FFFF00" as "#ffff00", and a colour that isn't opaque as "rgba(255, 255, 0, 0.5)". */
function normalize(colour: string) {
  context ??= document.createElement('canvas').getContext('2d') as CanvasRenderingContext2D;
  // It stays transparent if the next one is no colour, such as "inherit".
  context.fillStyle = 'transparent';
  context.fillStyle = colour.replace(/^[\da-f]{6}$/i, '#$&');
  return context.fillStyle.endsWith(', 0)') ? '' : context.fillStyle;
}

const white = '#ffffff';
const withGround = '[style*="background-color"]';

/**
 * Keeps the letters of rich text readable on the grounds that it brings. Those without a colour of their own get black or
 * white, as in Word. White letters without a ground get black: theirs was a picture, or wasn't copied with them.
 */
export function keepReadable(text: HTMLElement) {
  for (const part of text.querySelectorAll<HTMLElement>('[bgcolor], font[color]')) {
    part.style.backgroundColor ||= normalize(part.getAttribute('bgcolor') ?? '');
    part.style.color ||= normalize(part.getAttribute('color') ?? '');
    part.removeAttribute('bgcolor');
  }
  for (const part of text.querySelectorAll<HTMLElement>('[style*="color"], a')) {
    const { style, parentElement } = part;
    const below = parentElement?.closest<HTMLElement>(withGround)?.style.backgroundColor;
    const ground = normalize(style.backgroundColor);
    if (ground && (ground !== white || below)) {
      // The browser writes it as `rgb(…)`, by which `look.css` finds it.
      style.backgroundColor = ground;
      const around = parentElement?.closest<HTMLElement>('[style*="color"]');
      const isGiven = around && !around.style.backgroundColor;
      const isDark = ground.startsWith('#') && !isLight(ground);
      style.color ||= isGiven ? 'inherit' : isDark ? 'white' : 'black';
      continue;
    }
    // The app is white itself.
    style.backgroundColor = '';
    if (below) {
      // The blue of links can't be read on every ground.
      if (part.matches('a') && normalize(below) !== white) style.color ||= 'inherit';
    } else if (normalize(style.color) === white && !part.querySelector(withGround)) style.color = 'black';
  }
}
