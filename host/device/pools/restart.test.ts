/*
 * Follows a restart of the cloud through two pages and checks which records survive each.
 */
import { expect, test } from 'vitest';
import { createMemoryDisk } from '../disk';
import { createPools } from '.';

test('after the cloud has started anew, old records stay until the last page of the new ones has arrived', async () => {
  const pools = createPools(await createMemoryDisk().open('user'));
  const user = (key: string, FirstName: string) => ({ pool: 'User' as const, key, record: { FirstName } });
  const names = () => ['ada', 'bob', 'eve'].map(key => pools.read('User', key)?.FirstName);
  const page = { next: {}, restarted: [], more: false };
  pools.follow({ ...page, changes: [user('ada', 'Ada'), user('bob', 'Bob')], next: { User: 2 } });

  // Marks Ada and Bob as outdated, but removes neither, since more pages are to come.
  pools.follow({ ...page, changes: [], restarted: ['User'], more: true });
  pools.write('User', 'eve', { FirstName: 'Eve', ChangeControl: { Source: 'MOB' } });
  expect(names()).toEqual(['Ada', 'Bob', 'Eve']);
  // Ada is sent again and stays. Bob is still outdated after this last page and goes, while Eve is
  // unsent and therefore kept.
  pools.follow({ ...page, changes: [user('ada', 'Ada L.')] });
  expect(names()).toEqual(['Ada L.', undefined, 'Eve']);
});
