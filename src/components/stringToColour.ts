/** Turns a text into a colour, always the same one for the same text. */
export function stringToColour(text: string): string {
  let hash = 0;
  for (let index = 0; index < text.length; index++)
    hash = (Math.imul(hash, 31) + text.charCodeAt(index)) >>> 0;
  const bytes = [hash, hash >>> 8, hash >>> 16].map(byte => (byte & 255).toString(16).padStart(2, '0'));
  return `#${bytes.join('')}`;
}

/** Whether letters on this colour ("#627801") are easier to read in black than in white. */
export function isLight(colour: string): boolean {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map(
    start => (Number.parseInt(colour.slice(start, start + 2), 16) / 255) ** 2.2,
  );
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > 0.18;
}
