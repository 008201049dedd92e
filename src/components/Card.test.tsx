/*
 * Checks in a browser how a card reacts to the keyboard, where it places its title, subtitle and
 * icon, and which role and name it offers to screen readers. Positions are measured on the
 * rendered elements, after a wait until the card is visible.
 */
import { View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { Button } from './Button';
import { Card } from './Card';
import { cardHeading, Header } from './cards/MetaCard';
import { ProgressBar } from './ProgressBar';

test('Enter presses a card with content once, and a button on it only presses that', async () => {
  const open = vi.fn();
  const call = vi.fn();
  show(
    <Card title="Pump" onPress={open}>
      <Button label="Call" onPress={call} />
    </Card>,
  );
  await expect.element(page.getByText('Pump')).toBeVisible();
  // The card itself comes first in the tab order, and the button on it second.
  await userEvent.keyboard('{Tab}{Enter}');
  expect(open).toHaveBeenCalledOnce();
  await userEvent.keyboard('{Tab}{Enter}');
  expect(call).toHaveBeenCalledOnce();
  // Still one call: the key press on the inner button must not reach the card around it.
  expect(open).toHaveBeenCalledOnce();
});

test('a card with an empty list shows its title in the middle', async () => {
  show(
    <Card title="Times" onPress={() => undefined}>
      {[]}
    </Card>,
  );
  await expect.element(page.getByText('Times')).toBeVisible();
  // An empty list counts as no content, which is why the card has the role of a button here and
  // not of a link.
  const card = page.getByRole('button').element().getBoundingClientRect();
  const title = page.getByText('Times').element().getBoundingClientRect();
  // The gap above the title equals the gap below it, to within half a pixel.
  expect(title.top - card.top).toBeCloseTo(card.bottom - title.bottom, 0);
});

test('the title and the icon of a card of titled values have the place and the colour that all cards give them', async () => {
  show(
    <View>
      <Card testID="contact" title="Contact" icon="account" />
      <Card testID="address" dir="column">
        <Header {...cardHeading} title="Address" icon="map-marker" button="Edit" />
      </Card>
    </View>,
  );
  await expect.element(page.getByText('Address')).toBeVisible();
  const looks = ['contact', 'address'].map(id => {
    const card = page.getByTestId(id).element();
    const { left, top } = card.getBoundingClientRect();
    // Takes the first two texts of each card, so that the `Edit` label of the second card is left
    // out. Places are relative to the card's corner, since the cards stand at different heights,
    // and the vertical one is the middle of the text, whatever the height of its box.
    return Array.from(card.querySelectorAll('[dir=auto]'), text => {
      const box = text.getBoundingClientRect();
      return [box.left - left, (box.top + box.bottom) / 2 - top, getComputedStyle(text).color];
    }).slice(0, 2);
  });
  expect(looks[1]).toEqual(looks[0]);
});

test('a card that is too narrow for its title and subtitle shows both whole, one below the other', async () => {
  show(
    <View style={{ width: 200 }}>
      <Card title="Measurements" subtitle="12 of 24 measured" />
    </View>,
  );
  const title = page.getByText('Measurements');
  await expect.element(title).toBeVisible();
  const subtitle = page.getByText('12 of 24 measured').element();
  expect(subtitle.getBoundingClientRect().top).toBeGreaterThanOrEqual(
    title.element().getBoundingClientRect().bottom,
  );
  // A text that is cut off would have a greater scroll width than its visible width.
  expect(subtitle.scrollWidth).toBeLessThanOrEqual(subtitle.clientWidth);
});

test('screen readers read out how much is done, with the rest of the card', async () => {
  show(
    <Card title="Assets" onPress={() => undefined}>
      <ProgressBar label="Measuring points" subtext="3 / 8" current={3} total={8} />
    </Card>,
  );
  // The progress bar is content, so the pressable card is a link, and its name joins the title
  // with the texts inside.
  await expect.element(page.getByRole('link', { name: 'Assets Measuring points 3 / 8' })).toBeVisible();
});
