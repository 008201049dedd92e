import { deserializeExtensionFields } from '~/models/assets/extensionFieldValues';
import { type TicketFormValues, toSubItems } from '~/models/tickets/ticketFields';
import { fieldEditable, hasField, itemsVisible } from '~/models/tickets/ticketSettings';
import type { RecordOf } from '~/schema';

type Ticket = RecordOf<'Ticket'>;
type Settings = RecordOf<'TicketSettings'>;

const HOUR = 60 * 60_000;

interface Start {
  /** The stored ticket, if there is one. */
  ticket?: Ticket;
  /** The id of its status. */
  status?: string;
  user: RecordOf<'User'>;
  /** What a new ticket starts with. */
  type?: string;
  title?: string;
  assetId?: string;
  locationId?: string;
}

/** The values with which the form opens. Only a new ticket gets proposed dates. */
export function getStartValues({ ticket, status = '', user, ...proposed }: Start): TicketFormValues {
  const { type = '', title = '', assetId = '', locationId = '' } = proposed;
  const now = Date.now();
  const { DamageDetails = {}, ...held } = ticket ?? {
    TicketType: type,
    Title: title,
    AssetId: assetId,
    AssetLocationId: locationId,
    ReportedBy: user.Email,
    OrganizationId: user.MainOrganizationId,
    StartDate: now,
    EndDate: now + HOUR,
  };
  return {
    TicketType: held.TicketType ?? '',
    Details: {
      Title: held.Title ?? '',
      Description: held.Description ?? '',
      Reporter: held.ReportedBy ?? '',
      Asset: { assetId: held.AssetId ?? '', locationId: held.AssetLocationId ?? '' },
      Priority: held.Priority ?? '',
      StartDate: held.StartDate ?? null,
      EndDate: held.EndDate ?? null,
      Organization: held.OrganizationId ?? '',
      Status: status,
    },
    Damage: {
      Location: {
        code: DamageDetails.DamageLocationCode ?? '',
        group: DamageDetails.DamageLocationGroup ?? '',
      },
      StartDate: DamageDetails.DamageStartDate ?? null,
      EndDate: DamageDetails.DamageEndDate ?? null,
      HasBreakDown: DamageDetails.HasBreakdown ?? false,
      BreakdownDuration: String(DamageDetails.BreakdownDuration || ''),
    },
    ...toSubItems(held),
    extensions: deserializeExtensionFields(held) as TicketFormValues['extensions'],
  };
}

/** Whether the input is stored. The proposed start of the damage counts even if the user doesn't see it. */
const isKept = (field: string, settings: Settings | undefined) =>
  hasField(field, settings) || (/^Damage.*Date$/.test(field) && fieldEditable(field, settings));

/** The start to store, of the ticket or of its damage. */
export const getStartToStore = (
  group: 'Details' | 'Damage',
  { StartDate }: TicketFormValues['Details' | 'Damage'],
  start: TicketFormValues,
  settings: Settings | undefined,
) => (isKept(`${group}.StartDate`, settings) ? StartDate : start[group].StartDate);

/**
 * The values to store. What the user typed into fields that the ticket's type doesn't have is left out, and an end that
 * isn't shown follows its start.
 */
export function getShownValues(
  values: TicketFormValues,
  start: TicketFormValues,
  settings: Settings | undefined,
  definitions: RecordOf<'ExtensionField'>[],
): TicketFormValues {
  const pick = <Group extends 'Details' | 'Damage'>(group: Group): TicketFormValues[Group] =>
    Object.fromEntries(
      Object.entries(values[group]).map(([name, value]) => [
        name,
        isKept(`${group}.${name}`, settings) ? value : start[group][name as keyof TicketFormValues[Group]],
      ]),
    ) as TicketFormValues[Group];
  /** The type can only be chosen for a new ticket, so stored entries have nothing of another type. */
  const list = <Name extends 'Items' | 'Tasks' | 'Actions'>(name: Name): TicketFormValues[Name] =>
    itemsVisible(settings, name)
      ? (values[name].map(entry =>
          entry.stored
            ? entry
            : Object.fromEntries(
                Object.entries(entry).filter(
                  ([field]) => ownFields.includes(field) || hasField(`${name}.${field}`, settings),
                ),
              ),
        ) as TicketFormValues[Name])
      : start[name];
  const shown = definitions.filter(
    ({ ExtensionFieldId = '' }) => settings?.ExtensionField?.[ExtensionFieldId]?.IsVisible,
  );
  const extensions = shown.flatMap(({ Property = '' }) =>
    Property in values.extensions ? [[Property, values.extensions[Property]] as const] : [],
  );

  const Details = pick('Details');
  const { StartDate, EndDate } = start.Details;
  if (!hasField('Details.EndDate', settings) && Details.StartDate && Details.StartDate !== StartDate)
    Details.EndDate = Details.StartDate + (StartDate && EndDate ? EndDate - StartDate : HOUR);
  return {
    ...values,
    Details,
    Damage: pick('Damage'),
    Items: list('Items'),
    Tasks: list('Tasks'),
    Actions: list('Actions'),
    extensions: { ...start.extensions, ...Object.fromEntries(extensions) } as typeof start.extensions,
  };
}

/** What an entry of a list has whatever the settings say. */
const ownFields = ['ItemId', 'IsDeleted'];

/** The damage of a new ticket is proposed to have begun now, if its type lets the user say so. */
export function proposeDamageDates(settings: Settings | undefined) {
  const now = Date.now();
  return {
    StartDate: fieldEditable('Damage.StartDate', settings) ? now : null,
    EndDate: fieldEditable('Damage.EndDate', settings) ? now + HOUR : null,
  };
}
