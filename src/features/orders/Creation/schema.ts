/*
 * Builds the yup schema that decides whether the form can be submitted. Title and order type are
 * needed in any case; the other standard fields depend on the settings, and extension fields get a
 * rule only where they are shown, mandatory and possible to fill in. The settings are captured
 * when the schema is built, so a change of them calls for a new schema.
 */
import type { ObjectSchema } from 'yup';
import type { AssetPickerValue } from '~/components/form';
import { getTranslationByDescription } from '~/core/labels';
import { mixed, object } from '~/headless/forms/schemaBuilder';
import { getGlobalT, type TextKey } from '~/i18n';
import { canBeFilled } from '~/models/assets/extensionField';
import { fieldEditable, getSettingField, hasField } from '~/models/tickets/ticketSettings';
import type { RecordOf } from '~/schema';
import { getStartToStore, type WorkOrderCreationValues } from './creationValues';

/**
 * Takes the last part of each matching text key, so that a problem without a text doesn't compile.
 * A key that ends in fieldErrors.title gives title.
 */
type Problem =
  Extract<
    TextKey,
    `screens:WorkOrderCreation.fieldErrors.${string}`
  > extends `screens:WorkOrderCreation.fieldErrors.${infer Name}`
    ? Name
    : never;

/** Looks the text up at each validation, since the language may have changed. */
const say = (problem: Problem, fieldLabel?: string) => () =>
  getGlobalT()(`screens:WorkOrderCreation.fieldErrors.${problem}`, { fieldLabel });

/**
 * Blank texts and empty lists count as unfilled, and so do null, undefined and 0. A required date
 * of 0 is therefore refused.
 */
const isFilled = (value: unknown) =>
  typeof value === 'string' ? !!value.trim() : Array.isArray(value) ? value.length > 0 : !!value;

/**
 * The rules of the form for a new order, which has opened with `start`. Hidden fields have none, and only what the user can
 * fill in is required: `lacksChoices` tells for which fields there is nothing to choose from.
 */
export function getWorkOrderCreationSchema(
  settings: RecordOf<'WorkOrderCreationSettings'> | undefined,
  definitions: RecordOf<'ExtensionField'>[],
  start: WorkOrderCreationValues,
  lacksChoices: (field: string) => boolean = () => false,
) {
  // A mandatory field without choices must pass, or the user could never submit the form.
  const isRequired = (key: string) =>
    hasField(key, settings) && !!getSettingField(key, settings).IsMandatory && !lacksChoices(key);
  const required = (key: string, problem: Problem) =>
    mixed().test('filled', say(problem), value => !isRequired(key) || isFilled(value));
  const hasEnd = hasField('END_DATE', settings);
  // A missing date passes here, since reporting it is up to the required test. Equal dates fail: 1
  // hour to 1 hour isn't in order, 1 hour to 2 hours is.
  const isInOrder = (start: unknown, end: unknown) => !start || !end || Number(start) < Number(end);

  const extensions = definitions
    .filter(canBeFilled)
    .flatMap(({ ExtensionFieldId = '', Property = '', Title }) => {
      // The settings are keyed by the whole id, such as WorkOrder~ExtensionFieldOne, but the form
      // keeps its values by Property, so the rule has to be stored under the latter.
      const { IsVisible, IsMandatory } = settings?.ExtensionField?.[ExtensionFieldId] ?? {};
      const rule = mixed().test(
        'filled',
        say('extensionField', getTranslationByDescription(Title)),
        isFilled,
      );
      // An empty list drops out in flatMap, which leaves the field without a rule.
      return IsVisible && IsMandatory ? [[Property, rule] as const] : [];
    });
  // Each date carries the comparison, so both fields show a message. The end is compared with the
  // start that will be stored, which may differ from the entered one. The cast at the end hides
  // the field names from the compiler, so they must be kept equal to those of the form's values by
  // hand.
  return object({
    Title: mixed().test('filled', say('title'), isFilled),
    OrderTypeId: mixed().test('filled', say('type'), isFilled),
    WorkTypeId: required('ORDER_WORK_TYPE', 'workType'),
    PriorityId: required('PRIORITY', 'priority'),
    Description: required('DESCRIPTION', 'description'),
    StartDate: required('START_DATE', 'startDate').test(
      'order',
      say('startDateValid'),
      (value, { parent }) => !hasField('START_DATE', settings) || !hasEnd || isInOrder(value, parent.EndDate),
    ),
    EndDate: required('END_DATE', 'endDate').test(
      'order',
      say('endDateValid'),
      (end, { parent }) => !hasEnd || isInOrder(getStartToStore(parent, start, settings), end),
    ),
    asset: mixed().test('filled', say('asset'), value => {
      // Either an asset or a location is enough. A locked field passes even when empty, as the
      // user has no way to fill it.
      const { assetId, locationId } = (value ?? {}) as AssetPickerValue;
      return !isRequired('ASSET') || !fieldEditable('ASSET', settings) || !!(assetId || locationId);
    }),
    extensions: object(Object.fromEntries(extensions)),
  }) as unknown as ObjectSchema<WorkOrderCreationValues>;
}
