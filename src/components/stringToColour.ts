/** Turns a text into a colour, always the same one for the same text. */
export function stringToColour(text: string): string {
  let hash = 0;
  for (let index = 0; index < text.length; index++)
    hash = (Math.imul(hash, 31) + text.charCodeAt(index)) >>> 0;
  const bytes = [hash, hash >>> 8, hash >>> 16].map(byte => (byte & 255).toString(16).padStart(2, '0'));
  return `#${bytes.join('')}`;
}
