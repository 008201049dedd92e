import { createCachedSelector } from '~/core/cachedSelector';
import type { RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { selectAsset } from '../assets/assets';
import { selectCatalogProfileById } from '../types/catalogProfile';
import type { TicketFormValues } from './ticketFields';
import { type CreationType, selectTicketTypesList } from './ticketSettings';

type Profile = RecordOf<'CatalogProfile'>;

/** The fields whose codes come from a catalogue, with the section of the profile that names it. */
const sections = {
  'Damage.Location': 'DamageLocation',
  'Items.Part': 'Parts',
  'Items.Damage': 'Damages',
  'Items.Cause': 'Causes',
  'Tasks.Task': 'Tasks',
  'Actions.Action': 'Actions',
} as const satisfies Record<string, keyof Profile>;

export type CodeField = keyof typeof sections;
type CodeGroups = NonNullable<RecordOf<'Catalog'>['CodeGroups']>;
export type TicketCodes = Record<CodeField, CodeGroups>;

/** The profile for a type of tickets. An asset or its location can have one of its own, such as "T1~PUMP". */
export function selectTicketProfile(
  state: RootState,
  type: string,
  { assetId, locationId }: TicketFormValues['Details']['Asset'],
  creationType: CreationType = '',
): Profile | undefined {
  const own =
    selectAsset(state, assetId)?.CatalogProfileId || selectAsset(state, locationId)?.CatalogProfileId;
  if (own) return selectCatalogProfileById(state, `${type}~${own}`);
  const types = selectTicketTypesList(state, creationType);
  const chosen = type ? (state.ticketTypes[type] ?? {}) : types[0];
  return selectCatalogProfileById(state, chosen?.CatalogProfileId);
}

export const getCatalogIds = (profile: Profile | undefined) =>
  Object.values(sections).map(section => profile?.[section]?.CatalogId);

/**
 * The groups of codes for each field. Those of catalogues that aren't loaded yet are missing, and those without codes,
 * since there is nothing to choose in them.
 */
export const selectTicketCodes = createCachedSelector(
  (state, profile: Profile | undefined) => [state.catalog, profile],
  (catalogs, profile) =>
    Object.fromEntries(
      Object.entries(sections).map(([field, section]) => {
        const { CatalogId = '', CodeGroups = [] } = profile?.[section] ?? {};
        const groups = catalogs[CatalogId]?.CodeGroups ?? [];
        const isOffered = ({ CodeGroupId = '', Codes }: CodeGroups[number]) =>
          CodeGroups.includes(CodeGroupId) && !!Codes?.length;
        return [field, groups.filter(isOffered)];
      }),
    ) as TicketCodes,
);
