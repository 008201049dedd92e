/*
 * Draws each component twice, once around a plain text and once around a text followed by a
 * number, and compares the computed colour and font of both in a browser. The typography has to
 * match even though the number arrives as a separate child.
 */
import type { ReactNode } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Button, MetaContent } from '~/kit';
import { show } from '~tests/show';
import { Item } from './Item';

const count = 3;

test.each<[string, (content: ReactNode) => ReactNode]>([
  ['Button', content => <Button type="contained">{content}</Button>],
  ['MetaContent', content => <MetaContent>{content}</MetaContent>],
  ['Item', content => <Item>{content}</Item>],
])('%s gives a number among its texts the look of a text', async (_, draw) => {
  show(
    <>
      {draw('Add three')}
      {draw(['Add ', count])}
    </>,
  );
  const lookOf = (text: string) => {
    const { color, font } = getComputedStyle(page.getByText(text).element());
    return { color, font };
  };
  // Styles are read at once and without retries, so this wait lets the drawing finish first.
  await expect.element(page.getByText('Add 3')).toBeVisible();
  expect(lookOf('Add 3')).toEqual(lookOf('Add three'));
});
