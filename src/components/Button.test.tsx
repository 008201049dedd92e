/*
 * Checks in a browser that a label has the same horizontal position in an idle and in a loading
 * button.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { Button } from './Button';

test.each([{ label: 'Save' }, { label: 'Finish', icon: 'chevron-up', iconAlignment: 'end' }] as const)(
  'the label stays where it is while the button loads: $label',
  async button => {
    show(
      <>
        <Button {...button} />
        <Button {...button} loading />
      </>,
    );
    const labels = page.getByText(button.label);
    await expect.element(labels.first()).toBeVisible();
    // Measures anew at each poll. A set of size 1 means that both labels start at the same x.
    const places = () => labels.elements().map(label => label.getBoundingClientRect().x);
    // The icon gets its width with its font.
    await expect.poll(() => new Set(places()).size).toBe(1);
  },
);
