/*
 * Draws each component with the same text twice and then again with two different texts. If the
 * texts were used as keys, React would meet duplicate keys and could leave an old element behind,
 * which the last check would find.
 */
import type { ReactNode } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { FieldRow } from '~/components/FieldRow';
import { show } from '~tests/show';
import { Picker } from '../inputs/Picker';
import { Asset } from './Asset';
import { CalendarEvent } from './CalendarEvent';
import { TicketCard } from './TicketCard';

test.each<[string, (one: string, other: string) => ReactNode]>([
  [
    'a request',
    (one, other) => <TicketCard ticketType={one} ticketId={other} extensionFields={[one, other]} />,
  ],
  [
    'an asset',
    (one, other) => <Asset label="" sublabel="" assetType="" extensions={[one]} address={other} />,
  ],
  ['an event', (one, other) => <CalendarEvent tags={[one, other]} />],
  ['a field', (one, other) => <FieldRow field="" value={[one, other]} />],
  ['a picker', (one, other) => <Picker aria-label="Parts" data={[]} multiSelect value={[one, other]} />],
])('%s that had the same text twice shows only its new ones', async (_, draw) => {
  const render = show(draw('Pump', 'Pump'));
  // The text is there twice, while the check needs a single element, hence `first()`.
  await expect.element(page.getByText('Pump', { exact: true }).first()).toBeVisible();
  render(draw('Valve', 'Seal'));
  // Waits for the new drawing, so that the next check can't look at the old one.
  await expect.element(page.getByText('Valve', { exact: true }).first()).toBeVisible();
  await expect.element(page.getByText('Pump', { exact: true })).not.toBeInTheDocument();
});
