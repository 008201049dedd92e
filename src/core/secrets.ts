/** Whether a field holds a credential of a person or a service. The app never needs these fields. */
export const isSecret = (name: string) => /^(passwords?|client_?secret|\w*token)$/i.test(name);

const BLANK = '***';

/** A value as text for the log, without the credentials in it. */
export const toSafeText = (value: unknown): string =>
  JSON.stringify(value, (name, inner) => (isSecret(name) ? BLANK : inner)) ?? '';

/**
 * Blanks credentials in a text from the host or the cloud: in addresses, in headers and in JSON, even if that JSON is a
 * text inside other JSON. For values of our own use `toSafeText`.
 */
export function hideSecrets(text: string): string {
  let hidden = '';
  let done = 0;
  for (const found of text.matchAll(/(\\*)"(\w+)\1"\s*:\s*/g)) {
    const [{ length }, escapes = '', name = ''] = found;
    if (found.index < done || !isSecret(name)) continue;
    const start = found.index + length;
    hidden += `${text.slice(done, start)}${escapes}"${BLANK}${escapes}"`;
    done = findEnd(text, start, escapes.length);
  }
  return (hidden + text.slice(done))
    .replace(/\b(Bearer\s+)[\w.~+/=-]+/gi, `$1${BLANK}`)
    .replace(/\b(\w*token|password|client_?secret)=[^&\s"'\\]+/gi, `$1=${BLANK}`);
}

/** The end of the JSON value that starts there: of a text, a number, or a list or record with all that it holds. */
function findEnd(text: string, start: number, escapes: number): number {
  const quote = `${'\\'.repeat(escapes)}"`;
  const [plain] = /^[^[\]{}",\s\\]+/.exec(text.slice(start)) ?? [];
  if (plain) return start + plain.length;
  let depth = 0;
  for (let at = start; at < text.length; at++) {
    if (text.startsWith(quote, at)) at = findQuote(text, at + quote.length, escapes) - 1;
    else if ('[{'.includes(text.charAt(at))) depth++;
    else if (']}'.includes(text.charAt(at))) depth--;
    if (depth <= 0) return at + 1;
  }
  return text.length;
}

/** The end of a JSON text. Each level of JSON inside JSON doubles the backslashes before a quote. */
function findQuote(text: string, begin: number, escapes: number): number {
  for (const { 0: found, index } of text.slice(begin).matchAll(/\\*"/g)) {
    if ((found.length - 1) % (2 * (escapes + 1)) === escapes) return begin + index + found.length;
  }
  return text.length;
}

/** Pools whose records contain credentials. */
const carriers = ['User', 'GlobalSettings', 'Asset'];
const dropped = new Set(['Password', 'Passwords', 'ClientSecret']);

/** Removes credentials from a pool's answer before the app gets it. A joined row has one record for each pool. */
export function dropSecrets<Answer>(pool: string, answer: Answer): Answer {
  if (carriers.includes(pool)) return withoutSecrets(answer);
  if (answer instanceof Map)
    for (const row of answer.values()) for (const name of carriers) withoutSecrets(row[name]);
  return answer;
}

/** Removes credentials from a value and everything inside it. */
export function withoutSecrets<Value>(value: Value): Value {
  if (value instanceof Map) value.forEach(withoutSecrets);
  else if (typeof value === 'object' && value !== null) {
    for (const [name, inner] of Object.entries(value)) {
      if (dropped.has(name)) delete (value as Record<string, unknown>)[name];
      else withoutSecrets(inner);
    }
  }
  return value;
}
