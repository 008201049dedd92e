import type { ObjectSchema } from 'yup';
import { mixed, number, object } from '~/headless/forms/schemaBuilder';
import { getGlobalT, type TextKey } from '~/i18n';
import type { CodeValue, TicketFormValues } from '~/models/tickets/ticketFields';
import { fieldEditable, getSettingField, hasField } from '~/models/tickets/ticketSettings';
import type { RecordOf } from '~/schema';
import { type EntryField, toName } from './Items/entries';
import { getStartToStore } from './startValues';

type Problem =
  Extract<TextKey, `screens:Ticket.fieldErrors.${string}`> extends `${string}Errors.${infer Name}`
    ? Name
    : never;
type Details = TicketFormValues['Details'];
type Damage = TicketFormValues['Damage'];
type Check<Value> = (value: Value) => boolean;

const DAY = 24 * 60 * 60_000;

const say = (problem: Problem) => () => getGlobalT()(`screens:Ticket.fieldErrors.${problem}`);

const isFilled = (value: unknown) =>
  typeof value === 'string' ? !!value.trim() : value !== undefined && value !== null;

/**
 * The rules of the ticket form. Hidden fields have none, and `untouched` tells what is stored of them. Only what the user can
 * fill in is required: `lacksChoices` tells for which fields there is nothing to choose from.
 */
export function buildTicketValidationSchema(
  settings: RecordOf<'TicketSettings'> | undefined,
  untouched: TicketFormValues,
  lacksChoices: (field: string) => boolean = () => false,
) {
  const isShown = (field: string) => hasField(field, settings);
  const canChange = (field: string) => isShown(field) && fieldEditable(field, settings);
  const isRequired = (field: string) =>
    canChange(field) && !!getSettingField(field, settings).IsMandatory && !lacksChoices(field);
  const field = <Value>(name: string, problem: Problem, check: Check<Value> = isFilled) =>
    mixed()
      .nullable()
      .test(name, say(problem), value => !isRequired(name) || check(value as Value));

  /** Stored dates can be in the wrong order. That is only an error if the user sees the end and can correct one of them. */
  const isOrderChecked = (group: 'Details' | 'Damage', dates: TicketFormValues['Details' | 'Damage']) =>
    isShown(`${group}.EndDate`) &&
    (['StartDate', 'EndDate'] as const).some(
      // The user may have entered dates before choosing a type that locks them.
      name => canChange(`${group}.${name}`) || dates[name] !== untouched[group][name],
    );
  /** A start that must not be after the end, as long as the user sees both. */
  const start = (group: 'Details' | 'Damage') =>
    field(`${group}.StartDate`, 'startDate').test(
      'order',
      say('startDateValid'),
      (value, { parent }) =>
        !isShown(`${group}.StartDate`) || !isOrderChecked(group, parent) || isInOrder(value, parent.EndDate),
    );
  const end = (group: 'Details' | 'Damage') =>
    field(`${group}.EndDate`, 'endDate').test(
      'order',
      say('endDateValid'),
      (value, { parent }) =>
        !isOrderChecked(group, parent) ||
        isInOrder(getStartToStore(group, parent, untouched, settings), value),
    );
  const duration = number().time(getGlobalT()('screens:Ticket.damage.breakdownDuration'));

  return object({
    TicketType: mixed().nullable().test('type', say('type'), isFilled),
    Details: object({
      Title: field('Details.Title', 'title'),
      Description: field('Details.Description', 'description'),
      Asset: field<Details['Asset']>(
        'Details.Asset',
        'asset',
        asset => !!(asset?.assetId || asset?.locationId),
      ),
      Status: field('Details.Status', 'status'),
      Priority: field('Details.Priority', 'priority'),
      StartDate: start('Details'),
      EndDate: end('Details'),
      Organization: field('Details.Organization', 'organization'),
    }),
    Damage: object({
      StartDate: start('Damage').test(
        'future',
        say('startDateInFuture'),
        value => !canChange('Damage.StartDate') || !value || Number(value) < Date.now() + DAY,
      ),
      EndDate: end('Damage'),
      HasBreakDown: field('Damage.HasBreakDown', 'breakdown'),
      // The duration is only shown after a failure.
      BreakdownDuration: mixed()
        .nullable()
        .when('HasBreakDown', {
          is: (hasBreakDown: unknown) => hasBreakDown === true && isShown('Damage.BreakdownDuration'),
          // biome-ignore lint/suspicious/noThenProperty: the library calls it so
          then: () =>
            duration.test(
              'duration',
              say('breakdownDuration'),
              value => !isRequired('Damage.BreakdownDuration') || isFilled(value),
            ),
        }),
      Location: field<Damage['Location']>('Damage.Location', 'damageLocation', location => !!location?.code),
    }),
  }) as unknown as ObjectSchema<TicketFormValues>;
}

const isInOrder = (start: unknown, end: unknown) => !start || !end || Number(start) <= Number(end);

/**
 * The rules for one entry of a ticket's items, tasks or actions. A code counts by its id. A description can only be
 * required once its code is chosen.
 */
export const getItemFieldValidationSchema = (
  fields: EntryField[],
  lacksChoices: (field: string) => boolean,
) =>
  object(
    Object.fromEntries(
      fields.map(({ Key, IsEditable, IsMandatory }) => [
        toName(Key),
        mixed()
          .nullable()
          .test(
            'filled',
            () => getGlobalT()('validation:mixed.invalidFormat'),
            (value, { parent }) => {
              if (!IsEditable || !IsMandatory || lacksChoices(Key)) return true;
              const code = Key.replace('Description', '');
              const hasCode = code !== Key && fields.some(field => field.Key === code);
              return (hasCode && !isChosen(parent[toName(code)])) || isChosen(value);
            },
          ),
      ]),
    ),
  );

const isChosen = (value: unknown) =>
  !!(value && typeof value === 'object' ? (value as CodeValue).code : value);
