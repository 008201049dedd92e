/*
 * Checks the rules of the ticket form and what is left of its values for storage, without
 * rendering anything. `settings` builds the settings of a ticket type and `fill` builds form
 * values from those of a new ticket. The table validates one edit per row against them and
 * compares the paths that fail. The last test passes edited values through `getShownValues`
 * instead.
 */
import { expect, test } from 'vitest';
import type { TicketFormValues } from '~/models/tickets/ticketFields';
import { buildTicketValidationSchema } from './schema';
import { getShownValues, getStartValues } from './startValues';

const HOUR = 3_600_000;
const now = Date.now();
const user = { Email: 'kim@example.org', MainOrganizationId: 'north' };

const fields = [
  'Details.Title',
  'Details.Priority',
  'Details.StartDate',
  'Details.EndDate',
  'Damage.StartDate',
  'Damage.EndDate',
  'Damage.HasBreakDown',
  'Damage.BreakdownDuration',
];
/**
 * Overrides are spread last, so a row can hide, lock or require a field. Those for a key outside
 * `fields` have no effect.
 */
const settings = (more: Record<string, object> = {}) => ({
  Fields: fields.map(Key => ({
    Key,
    IsVisible: true,
    IsEditable: true,
    IsMandatory: Key === 'Details.Title',
    ...more[Key],
  })),
});

type Edit = { Details?: Partial<TicketFormValues['Details']>; Damage?: Partial<TicketFormValues['Damage']> };

/**
 * Without an edit the ticket runs from now until an hour later, and the damage has no dates.
 */
const fill = ({ Details, Damage }: Edit): TicketFormValues => {
  const start = getStartValues({ user, type: 'T1', title: 'Leak' });
  return { ...start, Details: { ...start.Details, ...Details }, Damage: { ...start.Damage, ...Damage } };
};

const mandatory = { IsMandatory: true };
const locked = { IsEditable: false };
/**
 * Both pairs are reversed, and the damage also begins more than a day ahead, so a single date that
 * could be changed would bring up an error.
 */
const wrongDates = {
  Details: { StartDate: now, EndDate: now - HOUR },
  Damage: { StartDate: now + 48 * HOUR, EndDate: now },
};

// A row holds its name, the edit, the failing paths, the overrides and what was stored. With a
// hidden start, the stored one counts: an end an hour ago fails against a stored start of now,
// even if the edit has a start two days back. Dates that are locked and equal to the stored ones
// aren't compared at all.
test.each<[string, Edit, string[], Record<string, object>?, stored?: Edit]>([
  ['a filled form', {}, []],
  ['a blank title', { Details: { Title: ' ' } }, ['Details.Title']],
  [
    'an end before the start',
    { Details: { StartDate: now, EndDate: now - HOUR } },
    ['Details.StartDate', 'Details.EndDate'],
  ],
  [
    'an end that is hidden',
    { Details: { StartDate: now, EndDate: now - HOUR } },
    [],
    { 'Details.EndDate': { IsVisible: false } },
  ],
  [
    'an end before the start that is stored, since that is hidden',
    { Details: { StartDate: now - 48 * HOUR, EndDate: now - HOUR } },
    ['Details.EndDate'],
    { 'Details.StartDate': { IsVisible: false } },
  ],
  [
    'an end after the start that is stored, though another was entered',
    { Details: { StartDate: now + 48 * HOUR } },
    [],
    { 'Details.StartDate': { IsVisible: false } },
  ],
  [
    'stored dates that the user cannot correct',
    wrongDates,
    [],
    {
      'Details.StartDate': locked,
      'Details.EndDate': locked,
      'Damage.StartDate': locked,
      'Damage.EndDate': locked,
    },
    wrongDates,
  ],
  [
    'an end before the start that was entered before another type locked it',
    { Details: { EndDate: now - HOUR } },
    ['Details.EndDate'],
    { 'Details.StartDate': { IsVisible: false }, 'Details.EndDate': locked },
  ],
  ['a damage in two days', { Damage: { StartDate: now + 48 * HOUR } }, ['Damage.StartDate']],
  ['no failure', { Damage: { BreakdownDuration: 'abc' } }, []],
  ['no number', { Damage: { HasBreakDown: true, BreakdownDuration: 'abc' } }, ['Damage.BreakdownDuration']],
  ['no duration', { Damage: { HasBreakDown: true, BreakdownDuration: '0' } }, ['Damage.BreakdownDuration']],
  [
    'a missing duration',
    { Damage: { HasBreakDown: true } },
    ['Damage.BreakdownDuration'],
    { 'Damage.BreakdownDuration': mandatory },
  ],
  ['a missing priority', {}, ['Details.Priority'], { 'Details.Priority': mandatory }],
  ['a priority that the user cannot change', {}, [], { 'Details.Priority': { ...mandatory, ...locked } }],
])('%s', async (_, edit, problems, more, stored = {}) => {
  // No third argument, so a mandatory field that can be changed is required whatever there is to
  // choose from.
  const schema = buildTicketValidationSchema(settings(more), fill(stored));
  // With `abortEarly` off, all problems are collected instead of the first. A valid form gives
  // undefined, which becomes an empty list below.
  const failure = await schema.validate(fill(edit), { abortEarly: false }).then(
    () => undefined,
    error => error,
  );
  // A field can fail several tests, and the set names its path once. The order of the paths still
  // counts in the comparison.
  const found = new Set((failure?.inner ?? []).map(({ path }: { path: string }) => path));
  expect([...found]).toEqual(problems);
});

test('only what the type of the request shows is stored, and a hidden end follows the start', () => {
  const start = fill({});
  const edited = {
    ...fill({ Details: { Priority: 'HIGH', StartDate: now + 24 * HOUR } }),
    Items: [{ ItemId: '1', DamageDescription: 'Cracked', CauseDescription: 'Frost' }],
    extensions: { ExtensionFieldOne: 'Rear door', ExtensionFieldTwo: 'Blue' },
  };
  // The ids must match the keys under `ExtensionField` in the type, since visibility is looked up
  // by id and the value by `Property`.
  const definitions = ['ExtensionFieldOne', 'ExtensionFieldTwo'].map(Property => ({
    ExtensionFieldId: `Ticket~${Property}`,
    Property,
  }));
  const type = {
    Fields: ['Details.StartDate', 'Items.DamageDescription'].map(Key => ({ Key, IsVisible: true })),
    ExtensionField: { 'Ticket~ExtensionFieldTwo': { IsVisible: true } },
  };
  const shown = getShownValues(edited, start, type, definitions);
  // The cause isn't shown by the type and is dropped, while the entry's id is kept whatever the
  // settings say.
  expect(shown.Items).toEqual([{ ItemId: '1', DamageDescription: 'Cracked' }]);
  expect(shown.extensions).toEqual({ ExtensionFieldTwo: 'Blue' });
  // Priority and title are hidden, so they return to their start values: 'HIGH' becomes empty and
  // 'Leak' stays.
  expect(shown.Details).toMatchObject({ Priority: '', Title: 'Leak', StartDate: now + 24 * HOUR });
  // The hidden end keeps its distance: the start moved by 24 hours, so the end moves to 25 hours
  // from now.
  expect((shown.Details.EndDate ?? 0) - (shown.Details.StartDate ?? 0)).toBe(HOUR);
});
