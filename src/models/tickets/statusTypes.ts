import { Api } from '~/core/api';
import { getTranslationByDescription } from '~/core/labels';
import type { RecordOf } from '~/schema';

type TicketStatusType = RecordOf<'StatusCategoryType'>;

/** The statuses that a ticket can have, in their order. Rejects if they can't be read: without one, a ticket is locked. */
export async function readTicketStatusTypes(): Promise<TicketStatusType[]> {
  const found = await Api.getOrThrow('StatusCategoryType', {
    selection: 'ObjectType = ?',
    selectionArgs: ['Ticket'],
  });
  // Not part of the query, since some back ends send flags as 0 and 1.
  const active = [...found.values()].filter(({ IsActive }) => IsActive);
  return active.sort((one, other) => (one.SortingOrder ?? 0) - (other.SortingOrder ?? 0));
}

/** What a ticket stores of its status. */
export const toStatus = ({ StatusCategoryTypeId, StatusCategoryKey }: TicketStatusType = {}) => ({
  StatusCategoryTypeId,
  StatusCategoryKey,
});

export const toStatusItem = ({ StatusCategoryTypeId: id = '', Descriptions }: TicketStatusType) => ({
  key: id,
  value: id,
  title: getTranslationByDescription(Descriptions),
});
