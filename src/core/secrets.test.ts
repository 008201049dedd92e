/*
 * Checks that credentials vanish from texts and records while the data around them stays. The same
 * login goes through several forms of text, and records go through `dropSecrets`.
 */
import { describe, expect, it } from 'vitest';
import { dropSecrets, hideSecrets, toSafeText } from './secrets';

/**
 * The quote, the backslash and the bracket inside the values would end a blank too early if they
 * were taken for the end of the JSON value.
 */
const login = {
  email: 'ada@example.com',
  password: 'hu"sh\\',
  pin: { Passwords: [{ room: 'a]', code: 'hush' }, 'hush'] },
  tokens: { id_token: 'hush', access_token: 4711 },
  city: 'Ulm',
};

describe('credentials', () => {
  it.each([
    ['JSON', hideSecrets(JSON.stringify(login))],
    ['JSON within JSON', hideSecrets(JSON.stringify({ ErrorMessage: `No: ${JSON.stringify(login)}` }))],
    ['JSON two levels deep', hideSecrets(JSON.stringify([JSON.stringify([JSON.stringify(login)])]))],
    ['a value', toSafeText(login)],
    ['an address', hideSecrets('ada@example.com https://x.example/done?id_token=hush4711&city=Ulm')],
    ['a header', hideSecrets('ada@example.com Authorization: Bearer hush.4711-x/y= from Ulm')],
  ])('are blanked in %s, and the rest stays', (_, shown) => {
    expect(shown).toContain('ada@example.com');
    // The city follows the credentials, so it would be missing if a blank reached too far.
    expect(shown).toContain('Ulm');
    expect(shown).not.toMatch(/hu|sh|4711/);
  });

  it('are dropped from records, also from nested fields and joined rows', () => {
    // Each call makes a new object, since `dropSecrets` deletes fields from the one it gets.
    const asset = () => ({ AssetId: 'a', Metering: { Room: '1', Passwords: ['hush'] } });
    const known = { AssetId: 'a', Metering: { Room: '1' } };
    expect(dropSecrets('Asset', new Map([['a', asset()]]))).toEqual(new Map([['a', known]]));
    const row = { WorkOrder: { OrderId: 'o' }, Asset: asset(), User: { Email: 'e', Password: 'hush' } };
    expect(dropSecrets('WorkOrder', new Map([['o', row]]))).toEqual(
      new Map([['o', { WorkOrder: { OrderId: 'o' }, Asset: known, User: { Email: 'e' } }]]),
    );
  });
});
