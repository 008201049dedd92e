/*
 * Walks through the accordion with its own buttons in a real browser and checks two results: where
 * the focus lands, and where the headline lies inside a scroll view that is lower than the step.
 */
import { ScrollView, View } from 'react-native';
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
    // Focus and Enter stand for a user of the keyboard. The button vanishes with its closed step,
    // so the focus has to land on the group that carries the new headline.
    (button.element() as HTMLElement).focus();
    await userEvent.keyboard('{Enter}');
    await expect.element(page.getByRole('group', { name: headline })).toHaveFocus();
  }
});

test('a step that is higher than the screen opens at its headline', async () => {
  const steps = ['One', 'Two', 'Three'].map(headline => ({
    headline,
    content: <View style={{ height: 400 }} />,
  }));
  show(
    <ScrollView style={{ maxHeight: 300 }}>
      <StepperAccordion steps={steps} />
    </ScrollView>,
  );
  for (const headline of ['Two', 'Three']) {
    await page.getByRole('button', { name: 'Next' }).click();
    // The content of 400 can't fit into the 300 of the scroll view, so only the headline is
    // measured.
    const { top, bottom } = page.getByRole('heading', { name: headline }).element().getBoundingClientRect();
    expect(top).toBeGreaterThanOrEqual(0);
    expect(bottom).toBeLessThan(300);
  }
});
