/*
 * Collects the effects whose names start with `get` and searches the source code for a call of
 * each.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import type { AnyModel } from '~/core/store/model';
import * as models from './models';

// If nothing calls a load, its records stay in their pool, and the screens show none.
test('the app calls the loads of all models', () => {
  // Lines of comment are removed, since a load that is merely mentioned there is not called.
  const code = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter(file => /\.tsx?$/.test(file) && !/\.(test|bench)\.tsx?$/.test(file))
    .map(file => readFileSync(`src/${file}`, 'utf8').replace(/^\s*(\/\/|\*).*$/gm, ''))
    .join('\n');
  // Skips definitions: `async getTicket(` does not count, `ticket.getTicket(` does.
  const called = new Set(code.match(/(?<!async )\b\w+(?=\()/g));
  const loads = Object.entries<AnyModel>(models).flatMap(([model, { effects }]) =>
    Object.keys(effects?.({} as never) ?? {})
      .filter(name => name.startsWith('get'))
      .map(name => ({ name, load: `${model}.${name}` })),
  );
  // Without this, an empty list would pass unnoticed.
  expect(loads).not.toEqual([]);
  expect(loads.filter(({ name }) => !called.has(name))).toEqual([]);
});
