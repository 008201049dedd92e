import { createCachedSelector } from '~/core/cachedSelector';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { getLanguage } from '~/i18n';
import type { RecordOf } from '~/schema';
import { createPoolModel } from '../poolModel';
import { isOn } from '../settings/workOrderSettings';

type Settings = RecordOf<'TicketSettings'>;
type Field = NonNullable<Settings['Fields']>[number];
type CodeGroups = NonNullable<RecordOf<'Catalog'>['CodeGroups']>;

/** How a ticket is raised: on its own, or as a consequence of an order. Empty for a ticket that exists already. */
export type CreationType = 'IsCreation' | 'IsFollowOn' | '';

export const ETicketMode = { CREATE: 'CREATE', EDIT: 'EDIT', VIEW: 'VIEW' } as const;
export type ETicketMode = (typeof ETicketMode)[keyof typeof ETicketMode];

/** Which fields the ticket form has, by organisation, ticket type and purpose. */
export const ticketSettings = createPoolModel('TicketSettings', 'TicketSettings');

/** While a ticket is open, only the settings for editing count. */
const getMode = ({ ticket }: RootState, mode: ETicketMode = ETicketMode.CREATE) =>
  ticket?.selectedId ? ETicketMode.EDIT : mode;

const isFor = ({ Organizations }: Settings, { app }: RootState) =>
  Boolean(Organizations?.includes(app.user.MainOrganizationId ?? ''));

const isOfKind = (settings: Settings, creationType: CreationType) =>
  !creationType || Boolean(settings[creationType]);

const listSettings = (state: RootState): Settings[] => Object.values(state.ticketSettings);

/** The settings of the form for a ticket of this type. */
export const selectTicketSettings = (
  state: RootState,
  ticketType = '',
  creationType: CreationType = '',
  mode?: ETicketMode,
): Settings | undefined =>
  listSettings(state).find(
    settings =>
      isFor(settings, state) &&
      settings.TicketTypes?.includes(ticketType) &&
      settings.Type === getMode(state, mode) &&
      isOfKind(settings, creationType),
  );

/** Whether tickets can be raised from the order, and with which settings. */
export function selectTicketSettingsByOrderId(
  state: RootState,
  orderId: string,
  creationType: CreationType = '',
): Settings[] {
  const isCreatable = isOn(state, 'TicketCreation.IsVisible', orderId);
  return listSettings(state).filter(
    settings =>
      isFor(settings, state) &&
      (creationType ? isOfKind(settings, creationType) : settings.Type === ETicketMode.CREATE && isCreatable),
  );
}

/** The types that the user can choose. Those without a text in the user's language aren't offered. */
export const selectTicketTypesList = createCachedSelector(
  (state, creationType: CreationType = '') => [
    state.ticketTypes,
    ...listSettings(state).filter(
      settings =>
        settings.Type === getMode(state) && isFor(settings, state) && isOfKind(settings, creationType),
    ),
  ],
  (types, ...settings) => {
    const offered = settings.flatMap(({ TicketTypes = [] }) => TicketTypes);
    return Object.values(types).filter(
      ({ TicketTypeId = '', Descriptions }) =>
        offered.includes(TicketTypeId) && Descriptions?.some(({ Language }) => Language === getLanguage()),
    );
  },
);

/** Settings with a list of fields. The form for new orders has such ones, too. */
interface HasFields {
  Fields?: Field[];
}

export const getSettingField = (key: string, settings?: HasFields): Field =>
  settings?.Fields?.find(({ Key }) => Key === key) ?? {};

export const hasField = (key: string, settings?: HasFields) =>
  Boolean(getSettingField(key, settings).IsVisible);

export const fieldEditable = (key: string, settings?: HasFields) =>
  Boolean(getSettingField(key, settings).IsEditable);

/** Whether any field of a group is shown, such as those of "Items". */
export const itemsVisible = (settings: HasFields | undefined, group: string) =>
  Boolean(settings?.Fields?.some(({ Key = '', IsVisible }) => IsVisible && Key.startsWith(group)));

/** The text of a catalogue's code, in the app's language if no other one is given. */
export const getCodeTranslation = (
  groups: CodeGroups = [],
  groupId = '',
  codeId = '',
  language?: string,
): string =>
  getTranslationByDescription(
    groups
      .find(({ CodeGroupId }) => groupId && CodeGroupId === groupId)
      ?.Codes?.find(({ CodeId }) => codeId && CodeId === codeId)?.Descriptions,
    'Text',
    language,
  );
