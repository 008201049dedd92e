/*
 * Takes the boundary with its default fallback through a failure, its log and a restart.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Text } from '~/kit';
import { show } from '~tests/show';
import { ErrorBoundary } from './ErrorBoundary';

/**
 * Read by `Pump` on each render, so the test can mend it from outside.
 */
let isBroken = true;

function Pump() {
  if (isBroken) throw new Error('The pump is missing.');
  return <Text>Pump</Text>;
}

test('an error screen replaces a screen that fails to render, until the user restarts', async () => {
  show(
    <ErrorBoundary>
      <Pump />
    </ErrorBoundary>,
  );
  const log = page.getByText('The pump is missing.');
  await page.getByText('Show log').click();
  await expect.element(log).toBeVisible();
  await page.getByText('Show log').click();
  await expect.element(log).not.toBeInTheDocument();

  // Has to change before the restart, which renders `Pump` again at once.
  isBroken = false;
  await page.getByText('Restart').click();
  await expect.element(page.getByText('Pump')).toBeVisible();
});
