import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import type { RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { createPoolModel } from '../poolModel';

export const organization = createPoolModel('Organization', 'Organizations');

export const selectOrganization = ({ organization }: RootState, id = '') => organization[id];

export const selectMainOrganization = ({ app, organization }: RootState): RecordOf<'Organization'> =>
  organization[app.user.MainOrganizationId ?? ''] ?? emptyRecord;

/** All organisations that the user belongs to. */
export const selectUserOrganizations = createCachedSelector(
  state => [state.organization, state.app.user],
  (organizations, { MainOrganizationId, Organizations = [] }) =>
    Object.values(organizations).filter(
      ({ OrganizationId: id = '' }) => id === MainOrganizationId || Organizations.includes(id),
    ),
);
