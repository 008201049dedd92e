/*
 * Checks that `useAsyncEffect` ignores a late answer to an earlier load, with promises that the
 * test settles by hand.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Text } from '~/kit';
import { show } from '~tests/show';
import { useAsyncEffect } from './useAsyncEffect';

const answers: Record<string, (text: string) => void> = {};

function Order() {
  const [order, setOrder] = useState('first');
  const { loading, data } = useAsyncEffect(
    () =>
      new Promise<string>(resolve => {
        // Each load stores its resolver under the order it was started for, so both stay within
        // reach.
        answers[order] = resolve;
      }),
    undefined,
    [order],
  );
  return <Text onPress={() => setOrder('second')}>{`${order}: ${loading ? 'loading' : data}`}</Text>;
}

test('shows only the data for the present dependencies', async () => {
  show(<Order />);
  await page.getByText('first: loading').click();
  await expect.element(page.getByText('second: loading')).toBeVisible();
  // The newer load is answered first. Without the check for the latest load, "old" would then
  // replace "new".
  answers.second?.('new');
  answers.first?.('old');
  await expect.element(page.getByText('second: new')).toBeVisible();
});
