/** What a typed text becomes before a field takes it. */

const letterOrDigit = /[a-z\d]/i;
const slots: Record<string, RegExp | undefined> = {
  '9': /\d/,
  A: /[a-z]/i,
  S: letterOrDigit,
  _: letterOrDigit,
};

/** Lays a text into a mask: "1234" in "99/99" gives "12/34". What fits no slot is dropped with all that follows. */
export function mask(text: string, pattern: string): string {
  const input = text.replace(/\W/g, '');
  const isComplete = input.length === pattern.replace(/\W/g, '').length;
  let result = '';
  let position = 0;
  for (const [index, place] of pattern.split('').entries()) {
    const next = input[position];
    if (next === undefined) return isComplete ? result + pattern.slice(index) : result;
    const slot = slots[place];
    if (slot && !slot.test(next)) return result;
    result += slot ? next : place;
    if (slot || place === next) position += 1;
  }
  return result;
}

/**
 * `mask` for an edit of a field that shows `previous`. A closing literal would come back as soon as it is erased,
 * so erasing it takes the character before it along.
 */
export function maskEdit(text: string, pattern: string, previous = ''): string {
  const masked = mask(text, pattern);
  const isErased = masked === previous && text.length < previous.length && previous.startsWith(text);
  return isErased ? mask(text.replace(/\w\W*$/, ''), pattern) : masked;
}

/** Keeps digits, points and minus signs of a text that begins with a number; a decimal comma becomes a point. */
export function validateNumber(text: string): string {
  const number = text.replace(',', '.');
  return Number.isNaN(Number.parseFloat(number)) ? '' : number.replace(/[^\d.-]/g, '');
}

/** Whether a text can become a number, but is none before a digit follows. */
export const isNumberStart = (text: string) => /^-?[.,]?$/.test(text);

/** Refuses a text that breaks the pattern: the field keeps what it had. */
export function validatePattern(pattern: RegExp, text: string, previous = ''): string {
  // `search`, since `test` of a global pattern remembers where it stopped.
  return text && text.search(pattern) >= 0 ? text : previous;
}
