import { expect, it } from 'vitest';
import { hideSecrets } from './secrets';

const login = { email: 'ada@example.com', password: 'hu"sh\\', tokens: { id_token: 'hush' } };

it.each([
  ['JSON', JSON.stringify(login)],
  ['JSON within JSON', JSON.stringify({ ErrorMessage: `Refused: ${JSON.stringify(login)}` })],
])('blanks credentials in %s and leaves the rest', (_, text) => {
  const shown = hideSecrets(text);
  expect(shown).toContain('ada@example.com');
  expect(shown).not.toMatch(/hu|sh/);
});
