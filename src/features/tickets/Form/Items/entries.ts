import type { CodeField, TicketCodes } from '~/models/tickets/ticketCodes';
import type { CodeValue, ItemEntry, TicketForm, TicketFormValues } from '~/models/tickets/ticketFields';
import { getCodeTranslation } from '~/models/tickets/ticketSettings';
import type { RecordOf } from '~/schema';

/** The lists of a ticket, by the kind of their entries. */
export const modes = { Item: 'Items', Task: 'Tasks', Action: 'Actions' } as const;
type Mode = (typeof modes)[keyof typeof modes];

/** An entry of any of the three lists. */
export type Entry = Partial<TicketFormValues[Mode][number]> & Record<string, unknown>;
export type EntryField = NonNullable<RecordOf<'TicketSettings'>['Fields']>[number] & { Key: string };

/** Links a task with an item. No settings name this field. */
const LINK: EntryField = { Key: 'Tasks.ItemId', IsVisible: true, IsEditable: true, IsMandatory: false };

/** The fields that an entry shows, in the order of the settings. */
export const getEntryFields = (
  settings: RecordOf<'TicketSettings'> | undefined,
  mode: Mode,
): EntryField[] => [
  ...(mode === 'Tasks' ? [LINK] : []),
  ...(settings?.Fields ?? []).filter(
    (field): field is EntryField => Boolean(field.IsVisible) && Boolean(field.Key?.startsWith(`${mode}.`)),
  ),
];

/** The field of the entry: "Damage" for "Items.Damage". */
export const toName = (key: string) => key.split('.')[1] ?? '';

export const isCode = (key: string, codes: TicketCodes): key is CodeField => key in codes;

export const getCodeText = (
  groups: TicketCodes[CodeField],
  { group, code }: CodeValue = { group: '', code: '' },
) => getCodeTranslation(groups, group, code) || code;

/** What names an item: its part, else its damage, else its cause. */
export const getItemText = (item: ItemEntry, codes: TicketCodes): string =>
  getCodeText(codes['Items.Part'], item.Part) ||
  getCodeText(codes['Items.Damage'], item.Damage) ||
  item.DamageDescription ||
  getCodeText(codes['Items.Cause'], item.Cause) ||
  item.CauseDescription ||
  '';

const write = ({ setValue }: TicketForm, mode: Mode, entries: unknown[]) =>
  setValue(mode, entries as TicketFormValues['Items'], { shouldDirty: true });

/** Adds an entry to the ticket's form, or replaces the one at this place. */
export const putEntry = (form: TicketForm, mode: Mode, index: number, entry: Entry) =>
  write(form, mode, Object.assign([...form.getValues(mode)], { [index]: entry }));

/** A stored entry stays, marked as deleted. A new one goes, and with it what links to it. */
export function removeEntry(form: TicketForm, mode: Mode, index: number) {
  const entries = form.getValues(mode);
  const removed = entries[index];
  if (removed?.stored) return putEntry(form, mode, index, { ...removed, IsDeleted: true });
  write(form, mode, entries.toSpliced(index, 1));
  const id = mode === 'Items' && (removed as ItemEntry).ItemId;
  const tasks = form.getValues('Tasks');
  if (id && tasks.some(({ ItemId }) => ItemId === id))
    write(
      form,
      'Tasks',
      tasks.map(task => (task.ItemId === id ? { ...task, ItemId: '' } : task)),
    );
}
