/*
 * Checks the paging of readPages without a cloud: `start` answers from a prepared list, notes the
 * page numbers asked for and keeps the last state shown.
 */
import { expect, test } from 'vitest';
import { PAGE_SIZE, type Pages, readPages } from './readPages';

const page = (first: number, length = PAGE_SIZE) =>
  Array.from({ length }, (_, index) => ({ id: String(first + index) }));

/**
 * Each call of `ask` uses up one answer, and an Error among them is thrown as a failed request.
 */
function start(answers: (object[] | Error)[]) {
  const asked: number[] = [];
  let shown: Pages<{ id: string }> | undefined;
  const reader = readPages<{ id: string }>({
    async ask(number) {
      asked.push(number);
      const answer = answers.shift();
      if (answer instanceof Error) throw answer;
      return answer;
    },
    getId: ({ id }) => id,
    show: pages => {
      shown = pages;
    },
  });
  return { asked, reader, shown: () => shown };
}

test('a failed page is read again, an entry on two pages is listed once, and a short page is the last', async () => {
  // The last page holds the ids 49, 50 and 51. As 49 is already on the first page, 52 entries
  // remain.
  const { asked, reader, shown } = start([page(0), new Error('No line'), page(PAGE_SIZE - 1, 3)]);
  // The list asks again while a page is on its way.
  await Promise.all([reader.next(), reader.next()]);
  await reader.next();
  expect(shown()).toMatchObject({ hasFailed: true, isLoading: false });
  await reader.next();
  expect(shown()).toMatchObject({ hasFailed: false, isComplete: true });
  expect(shown()?.entries).toEqual(page(0, PAGE_SIZE + 2));
  await reader.next();
  // Neither the second call made at once nor the one after the last page has asked for anything.
  expect(asked).toEqual([0, 1, 1]);
});

test('an answer to an earlier search is dropped', async () => {
  const { reader, shown } = start([page(0)]);
  const answer = reader.next();
  reader.stop();
  await answer;
  expect(shown()?.entries).toEqual([]);
});
