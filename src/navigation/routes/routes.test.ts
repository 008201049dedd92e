import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { titles } from './titles';

// A button that opens a route does nothing if no stack has it.
test('each route is in the table of a stack', () => {
  const modules = import.meta.glob<Record<string, object>>(['./*.ts', '!./*.test.ts'], { eager: true });
  const tables = Object.values(modules).flatMap(module =>
    Object.entries(module).flatMap(([name, table]) => (name.endsWith('Routes') ? Object.keys(table) : [])),
  );
  expect(Object.keys(titles).filter(route => !tables.includes(route))).toEqual([]);
});

// Features register their cards and gates in the same file.
test('the app loads the routes of each feature', () => {
  const code = readFileSync('src/navigation/screens.ts', 'utf8');
  const features = readdirSync('src/features').filter(name => existsSync(`src/features/${name}/routes.ts`));
  expect(features).not.toEqual([]);
  expect(features.filter(name => !code.includes(`'~/features/${name}/routes'`))).toEqual([]);
});
