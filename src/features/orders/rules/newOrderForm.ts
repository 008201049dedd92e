/*
 * Holds the rules of the form for a new order, as functions without state of their own. The
 * settings decide which fields are shown, editable and mandatory; `findNewOrderErrors` and
 * `toShownValues` build on the same checks, so a field that isn't shown is neither required nor
 * stored as typed. The first is for checking the input, the second turns it into the values to
 * store. `getChecklistRules` compares a set of values with the conditions in the settings and
 * collects the checklists.
 */
import { distinct } from '~/core/helpers/lists';
import { getTranslationByDescription } from '~/core/labels';
import { getGlobalT } from '~/i18n';
import { getSettingField, hasField } from '~/models/tickets/ticketSettings';
import { QueryOperator, QueryOptions, type RecordOf } from '~/schema';

type Settings = RecordOf<'WorkOrderCreationSettings'>;
type Rules = NonNullable<Settings['CheckListRules']>;

/** The values of the form for a new order. */
export interface NewOrderValues {
  Title: string;
  OrderTypeId: string;
  WorkTypeId: string;
  PriorityId: string;
  StartDate: number;
  EndDate: number;
  Description: string;
  hasDirectProcessing: boolean;
  asset: { assetId?: string; locationId?: string };
  extensions: Record<string, string | string[] | undefined>;
}

/**
 * Keyed by the name of the field, or by a path such as `extensions.ExtensionFieldOne`. An empty
 * object means that the form is valid.
 */
export type NewOrderErrors = Partial<Record<string, string>>;

/** The keys under which the settings describe a field of the form. */
const keys = {
  WorkTypeId: 'ORDER_WORK_TYPE',
  PriorityId: 'PRIORITY',
  StartDate: 'START_DATE',
  EndDate: 'END_DATE',
  Description: 'DESCRIPTION',
  asset: 'ASSET',
  images: 'IMAGES',
} as const;

export const isFieldShown = (name: keyof typeof keys, settings?: Settings) => hasField(keys[name], settings);

/**
 * Only an explicit true counts, so a field without this setting is locked.
 */
export const isFieldEditable = (name: keyof typeof keys, settings?: Settings) =>
  getSettingField(keys[name], settings).IsEditable === true;

/**
 * A hidden field is never mandatory, whatever its setting says, as the user couldn't fill it in.
 */
export const isFieldMandatory = (name: keyof typeof keys, settings?: Settings) =>
  isFieldShown(name, settings) && getSettingField(keys[name], settings).IsMandatory === true;

/**
 * Takes a single value or a list. Undefined, an empty list and a list of nothing but empty texts
 * are empty; one filled entry is enough to make a list count.
 */
const isEmpty = (value: unknown) => [value].flat().every(one => !one);

/** The extension fields that the settings show, and whether they are mandatory. */
export const getShownExtensions = (definitions: RecordOf<'ExtensionField'>[], settings?: Settings) =>
  definitions.flatMap(definition => {
    const shown = settings?.ExtensionField as
      | Record<string, { IsVisible?: boolean; IsMandatory?: boolean }>
      | undefined;
    const field = shown?.[definition.ExtensionFieldId ?? ''];
    // One entry or none, so `flatMap` filters and maps in one step. A definition that the settings
    // don't mention is left out.
    return field?.IsVisible ? [{ definition, required: field.IsMandatory === true }] : [];
  });

/** What is missing or wrong, by field. */
export function findNewOrderErrors(
  values: NewOrderValues,
  settings: Settings | undefined,
  definitions: RecordOf<'ExtensionField'>[],
): NewOrderErrors {
  const t = getGlobalT('screens:WorkOrderCreation.fieldErrors');
  const errors: NewOrderErrors = {};
  // A title of spaces alone is missing too, as only the trimmed one is stored.
  if (!values.Title.trim()) errors.Title = t('title');
  if (!values.OrderTypeId) errors.OrderTypeId = t('type');
  if (isFieldMandatory('WorkTypeId', settings) && !values.WorkTypeId) errors.WorkTypeId = t('workType');
  if (isFieldMandatory('PriorityId', settings) && !values.PriorityId) errors.PriorityId = t('priority');
  if (isFieldMandatory('Description', settings) && !values.Description.trim())
    errors.Description = t('description');

  const { StartDate, EndDate } = values;
  // Equal times are wrong as well: a start and an end of one hour give an error on both fields. A
  // hidden end can't be wrong, as `toShownValues` derives it from the start.
  const isWrongWay = isFieldShown('EndDate', settings) && StartDate >= EndDate;
  // A missing date is reported before a wrong order of dates, so each field gets one error at
  // most.
  if (isFieldMandatory('StartDate', settings) && !StartDate) errors.StartDate = t('startDate');
  else if (isFieldShown('StartDate', settings) && isWrongWay) errors.StartDate = t('startDateValid');
  if (isFieldMandatory('EndDate', settings) && !EndDate) errors.EndDate = t('endDate');
  else if (isWrongWay) errors.EndDate = t('endDateValid');

  // Nobody can fill in an asset that can't be edited.
  const { assetId, locationId } = values.asset;
  const canChoose = isFieldEditable('asset', settings);
  // An equipment or a location satisfies this; only if both are missing is it an error.
  if (isFieldMandatory('asset', settings) && canChoose && !assetId && !locationId) errors.asset = t('asset');
  for (const { definition, required } of getShownExtensions(definitions, settings)) {
    const { Property = '', Title } = definition;
    // `Property` names the value in the form, whereas the settings are looked up by
    // `ExtensionFieldId`.
    if (required && isEmpty(values.extensions[Property]))
      errors[`extensions.${Property}`] = t('extensionField', {
        fieldLabel: getTranslationByDescription(Title),
      });
  }
  return errors;
}

/**
 * In milliseconds, as the dates of the form are: 3,600,000.
 */
const HOUR = 60 * 60_000;

/** What is stored: only texts and choices that the form shows. An end that it hides is an hour after the start. */
export function toShownValues(
  values: NewOrderValues,
  settings: Settings | undefined,
  definitions: RecordOf<'ExtensionField'>[],
) {
  // `asset` is taken out because it is stored as two separate ids, added at the end if the field
  // is editable.
  const { asset, ...texts } = values;
  // Answers undefined for a hidden field. As the result comes after `...texts`, it replaces what
  // the form still holds there.
  const shown = <Value>(name: keyof typeof keys, value: Value) =>
    isFieldShown(name, settings) ? value : undefined;
  // Only these properties are copied, so a value left in a hidden extension field is dropped.
  const fields = getShownExtensions(definitions, settings).map(({ definition }) => definition.Property ?? '');
  return {
    ...texts,
    Title: values.Title.trim(),
    WorkTypeId: shown('WorkTypeId', values.WorkTypeId),
    PriorityId: shown('PriorityId', values.PriorityId),
    Description: shown('Description', values.Description),
    EndDate: isFieldShown('EndDate', settings) ? values.EndDate : values.StartDate + HOUR,
    hasDirectProcessing: settings?.HasDirectProcessing === true && values.hasDirectProcessing,
    extensions: Object.fromEntries(fields.map(field => [field, values.extensions[field]])),
    ...(isFieldEditable('asset', settings) && {
      AssetId: asset.assetId ?? '',
      AssetLocationId: asset.locationId ?? '',
    }),
  };
}

/** Whether one condition of a rule holds for a value. */
export function compareValues(comparator: unknown, values: unknown[] = [], value: unknown): boolean {
  // Compares as text, so the number 1 equals '1'. Null and undefined equal each other, but not the
  // texts 'null' or 'undefined'.
  const text = (one: unknown) => (one === null || one === undefined ? undefined : String(one));
  // A condition without values never holds, whichever comparator it has.
  if (!values.length) return false;
  if (comparator === QueryOptions.EQUALS) return values.some(one => text(one) === text(value));
  // One different value is enough.
  return comparator === QueryOptions.UNEQUAL && values.some(one => one !== value);
}

/**
 * An operator that is neither AND nor OR gives false. AND over an empty list would be true, which
 * is why `getChecklistRules` checks the length first.
 */
export const compareOperator = (operator: unknown, results: boolean[]): boolean =>
  operator === QueryOperator.AND
    ? results.every(Boolean)
    : operator === QueryOperator.OR && results.some(Boolean);

/**
 * The return type and the loop of `getChecklistRules` both come from this list, so a new kind of
 * checklist is added here.
 */
const lists = ['CheckListIds', 'WorkCompleteCheckListIds', 'WorkPermitCheckListIds'] as const;

/** The checklists that the new order gets, by the settings' rules. Empty if none of them holds. */
export function getChecklistRules(
  rules: Rules = [],
  values: object,
): { [List in (typeof lists)[number]]?: string[] } {
  const holding = rules.filter(({ Conditions = [] }) => {
    const results = Conditions.map(({ Comparator, Values, Key = '' }) =>
      compareValues(Comparator, Values, (values as Record<string, unknown>)[Key]),
    );
    // Each condition applies its operator to the results of all conditions, not just to its own.
    // With results false and true, two ORs hold, but one OR and one AND don't.
    return results.length > 0 && Conditions.every(({ Operator }) => compareOperator(Operator, results));
  });
  // No key at all if no rule holds. Otherwise all three lists are present, possibly empty, and an
  // id that several rules name appears once.
  if (!holding.length) return {};
  return Object.fromEntries(lists.map(list => [list, distinct(holding.flatMap(rule => rule[list] ?? []))]));
}
