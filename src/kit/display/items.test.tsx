/*
 * Checks in a real browser how `Asset` limits long texts and how `TicketItem` colours its status,
 * since both depend on computed styles and layout.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { colors } from '../theme';
import { Asset } from './Asset';
import { TicketItem } from './TicketItem';

test('an asset shows all lines of its own fields, but only two of its address', async () => {
  show(
    <Asset
      label=""
      sublabel=""
      assetType=""
      extensions={['Key '.repeat(200)]}
      address={'Dock '.repeat(200)}
    />,
  );
  const getHeight = (text: RegExp) => page.getByText(text).element().clientHeight;
  await expect.element(page.getByText(/Key/)).toBeVisible();
  expect(getHeight(/Key/)).toBeGreaterThan(4 * getHeight(/Dock/));
});

// The empty colour stands for a request without one. The dot is the element just before the status
// text, and its CC is an opacity of 80 percent.
test.each([['#FFEB3B'], ['']])(
  "the status of a request has its own colour, or else it is grey: '%s'",
  async color => {
    show(<TicketItem status="Open" statusColor={color} />);
    const status = page.getByText('Open');
    await expect.element(status).toHaveStyle({ color: color || colors.grey500 });
    expect(status.element().previousElementSibling).toHaveStyle({
      backgroundColor: `${color || colors.grey500}CC`,
    });
  },
);
