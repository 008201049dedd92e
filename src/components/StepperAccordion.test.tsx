import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { StepperAccordion } from './StepperAccordion';
import { Text } from './Text';

test('each step gets the focus when it opens, since the pressed button disappears', async () => {
  const steps = ['One', 'Two'].map(headline => ({ headline, content: <Text>Step {headline}</Text> }));
  show(<StepperAccordion steps={steps} />);
  for (const [name, headline] of [
    ['Next', 'Two'],
    ['Previous', 'One'],
  ]) {
    const button = page.getByRole('button', { name });
    await expect.element(button).toBeVisible();
    (button.element() as HTMLElement).focus();
    await userEvent.keyboard('{Enter}');
    await expect.element(page.getByRole('group', { name: headline })).toHaveFocus();
  }
});
