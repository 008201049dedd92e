import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { homeRoutes } from './home';
import { orderDetailsRoutes } from './orderDetails';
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

/** Screens that only appear during work. */
const duringWork = [
  'ORDER_DETAILS',
  'ADDITIONAL_DEVICES',
  'ASSET_DETAILS',
  'SIGNATURE',
  'TIME_CAPTURE_MODAL',
  'WORK_ORDER_COMPLETE_CHECKLIST',
  'EDIT_ASSET_MANUFACTURER',
];

/** Screens that can also be used before the work begins, or that have nothing to edit. */
const beforeWork = [
  'ORDERS',
  'ORDER',
  'TICKET',
  'TICKET_COMMENT_LIST',
  'TICKET_ITEM_EDIT',
  'WORK_ORDER_PERMITS',
  'WORK_ORDER_CREATION',
  'ASSET_DESCRIPTION',
  'ASSET_PICKER_VIEW',
  'DOCUMENTS',
  'DOCUMENT_VIEWER',
  'HISTORY',
  'ORDER_DESCRIPTION',
  'REASSIGN_MODAL',
  'ASSET_HIERARCHY',
  'ASSET_CHECKLISTS',
  'WORK_ORDER_HISTORY',
  'TICKET_HISTORY',
];

// The preview has the cards of the open order. On a phone a press on one does nothing if the screen is missing here.
test('the preview of an order has the screens of the open one, and locks them', () => {
  const missing = Object.keys(orderDetailsRoutes).filter(route => !(route in homeRoutes));
  const unlocked = Object.entries(homeRoutes).flatMap(([name, { params }]) =>
    (params as { isLocked?: boolean } | undefined)?.isLocked ? [] : name,
  );
  expect({ missing, unlocked }).toEqual({ missing: duringWork, unlocked: beforeWork });
});
