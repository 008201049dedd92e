import { createCachedSelector } from '~/core/cachedSelector';
import type { RootState } from '~/core/store';
import { toItem } from '../pickerItems';
import { createPoolModel } from '../poolModel';

/** The statuses that an asset can have. */
export const statusSet = createPoolModel('StatusSet', 'StatusSet');

export const selectStatusSet = createCachedSelector(
  (state, id: string = '') => [state.statusSet[id]],
  set => set?.Statuses?.map(({ StatusId, Descriptions }) => toItem(StatusId, Descriptions)) ?? [],
);

/** The label of a status in its set. */
export const selectStatus = (state: RootState, setId: string | undefined, statusId: string | undefined) =>
  selectStatusSet(state, setId).find(({ key }) => key === statusId)?.title ?? '';
