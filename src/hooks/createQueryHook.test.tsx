/*
 * Runs a paged query hook in a small component against the test app, whose device and cloud begin
 * with the same 450 assets. The component passes its latest result and its setters to variables of
 * the module, through which the tests type searches, change the page size and ask for pages. It
 * also records the row count of each render, so that the tests can tell what was on the screen in
 * between.
 */
import { useState } from 'react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { save } from '~/core/api';
import type { RecordOf } from '~/schema';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { createQueryHook } from './createQueryHook';

const useTitles = createQueryHook({
  query: async (search: string) => ({
    businessObject: 'Asset',
    selection: 'Title LIKE ?',
    selectionArgs: [`%${search}%`],
    orderBy: 'AssetId',
  }),
  transformResponse: (assets: Map<string, RecordOf<'Asset'>>) => [...assets.values()].map(it => it.Title),
});

let app: Awaited<ReturnType<typeof startApp>>;
let list: ReturnType<typeof useTitles>;
let search: (text: string) => void;
let setPageSize: (records: number) => void;
/** The number of rows at each render. */
let drawn: number[];

function List() {
  const [text, setText] = useState('');
  const [pageSize, resize] = useState<number>();
  search = setText;
  setPageSize = resize;
  list = useTitles(text, { usePagination: true, pageSize });
  drawn.push(list.data.length);
  return null;
}

beforeEach(async () => {
  // Every third asset is a lift, which makes 150 lifts and 300 pumps. All keys have four digits,
  // so their order as text is also their order as numbers.
  const assets = Array.from({ length: 450 }, (_, i) => ({
    AssetId: `${1000 + i}`,
    Title: i % 3 ? `Pump ${i}` : `Lift ${i}`,
  }));
  app = await startApp({ records: { Asset: assets }, cloud: { records: { Asset: assets } } });
  drawn = [];
  show(<List />);
  await expect.poll(() => drawn).toContain(0);
});
afterEach(() => app.stop());

/**
 * Gives false during a fetch, so a number only matches once the read has ended.
 */
const rows = () => expect.poll(() => !list.isFetching && list.data.length);

test('loads page by page up to the last row, and loads a page again after a failure', async () => {
  await rows().toBe(200);
  list.nextPage();
  await rows().toBe(400);

  // The failed read leaves the 400 loaded rows and their size as they were, so the next call asks
  // for the same page again.
  app.device.broken.add('queryBusinessObjects');
  list.nextPage();
  await expect.poll(() => list.error).not.toBe('');
  expect(list.data).toHaveLength(400);
  app.device.broken.clear();
  list.nextPage();
  await rows().toBe(450);
  expect([list.data[0], list.data.at(-1), list.error]).toEqual(['Lift 0', 'Pump 449', '']);

  // Three pages make a requested size of 600, which is above the total of 450, so no read starts.
  list.nextPage();
  expect(list.isFetching).toBe(false);
  list.refetch();
  await rows().toBe(200);
});

test('shows changes by a write or a sync at once, and keeps all loaded pages', async () => {
  await rows().toBe(200);
  list.nextPage();
  await rows().toBe(400);
  drawn = [];
  // The loaded 400 rows stay, and only the next page has the new size: 400 + 30 = 430.
  setPageSize(30);
  await expect.poll(() => drawn).not.toEqual([]);
  const mended = { AssetId: '1001', Title: 'Pump, mended' };
  await save([{ place: { pool: 'Asset', key: '1001' }, apply: () => mended }]);
  list.nextPage();
  await rows().toBe(430);
  expect(list.data[1]).toBe('Pump, mended');

  // This key sorts before "1000", so the new row comes first. The count stays at 430 because the
  // rows are read again up to the size loaded before.
  app.device.cloud.records.put('Asset', { AssetId: '0999', Title: 'New lift' }, '0999');
  await app.store.dispatch.app.syncApp();
  await expect.poll(() => list.data[0]).toBe('New lift');
  expect(list.data).toHaveLength(430);
  // An emptied list during one of the reads would have left a 0 here.
  expect(Math.min(...drawn)).toBe(400);
});

test('shows only the rows of the newest search, and those of an earlier search at once', async () => {
  drawn = [];
  search('Pump');
  await expect.poll(() => drawn).toContain(0);
  search('Lift');
  await rows().toBe(150);
  // Rows of the "Pump" search would have added a 200.
  expect(new Set(drawn)).toEqual(new Set([0, 150]));
  expect(list.data.every(title => title?.startsWith('Lift'))).toBe(true);

  search('Pump');
  await rows().toBe(200);
  search('Lift');
  // This doesn't wait for the end of a fetch, as the cached rows are shown without one.
  await expect.poll(() => list.data.length).toBe(150);
});
