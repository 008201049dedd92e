import { fieldEditable, hasField } from '~/models/tickets/ticketSettings';
import type { RecordOf } from '~/schema';

/** What the settings and the state of a ticket allow in its form. */
export const getFieldRules = (settings: RecordOf<'TicketSettings'> | undefined, isLocked: boolean) => ({
  isLocked,
  isShown: (field: string) => hasField(field, settings),
  isDisabled: (field: string) => isLocked || !fieldEditable(field, settings),
});

export type FieldRules = ReturnType<typeof getFieldRules>;
