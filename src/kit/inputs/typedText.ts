/** Functions that clean a typed text before a field accepts it. */

const letterOrDigit = /[a-z\d]/i;
const slots: Record<string, RegExp | undefined> = {
  '9': /\d/,
  A: /[a-z]/i,
  S: letterOrDigit,
  _: letterOrDigit,
};

/** Fills a mask: "1234" in "99/99" gives "12/34". The text is cut at the first character that doesn't fit. */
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
 * `mask` for an edit of a field that shows `previous`. When somebody erases the
 * last bracket of "(123)", the mask would add it again, so the character before it goes, too.
 */
export function maskEdit(text: string, pattern: string, previous = ''): string {
  const masked = mask(text, pattern);
  const isErased = masked === previous && text.length < previous.length && previous.startsWith(text);
  return isErased ? mask(text.replace(/\w\W*$/, ''), pattern) : masked;
}

/** Answers the previous text if the new one doesn't match the pattern. */
export function validatePattern(pattern: RegExp, text: string, previous = ''): string {
  // `search`, because `test` remembers its position in a pattern with the flag g.
  return text && text.search(pattern) >= 0 ? text : previous;
}
