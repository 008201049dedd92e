/** Blanks credentials in a text that holds JSON, also where that JSON is itself a text within JSON. */
export const hideSecrets = (text: string) =>
  text.replace(/(\\*)"(password|client_?secret|\w*token)\1"\s*:\s*\1".*?(?<!\\)\1"/gis, '$1"$2$1":$1"***$1"');

/** Pools and integrations whose records carry credentials of people and services. */
const carriers = new Set(['User', 'GlobalSettings', 'read-user-mobile', 'read-global-setting-mobile']);
const secrets = new Set(['Password', 'ClientSecret']);

/** Drops such credentials from an answer before the app holds it: it never needs them. */
export function dropSecrets<Answer>(from: string, answer: Answer): Answer {
  if (carriers.has(from)) drop(answer);
  return answer;
}

function drop(value: unknown) {
  if (value instanceof Map) value.forEach(drop);
  else if (typeof value === 'object' && value !== null) {
    for (const [name, inner] of Object.entries(value)) {
      if (secrets.has(name)) delete (value as Record<string, unknown>)[name];
      else drop(inner);
    }
  }
}
