/*
 * Builds the sections that the filter sheets offer, from the store's state and, for some lists,
 * from records read through the Api. The small helpers at the top turn records and text keys into
 * options with a label and a value, and the exported functions put these together for one list
 * each. Nothing is stored here: callers get new sections with each call. The sections come in a
 * fixed order, and some are left out if they would have no options.
 */
import { Api, whereIn } from '~/core/api';
import { distinct } from '~/core/helpers/lists';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { getGlobalT, type TextKey } from '~/i18n';
import type { FilterSection } from '~/kit';
import { MobileStatuses, type RecordOf, SectionType } from '~/schema';
import { hasField, readDefinitions, readOrderValues } from '../../assets/extensionField';
import { sortExtensionFields } from '../../assets/extensionFieldValues';
import { getRelevantOrderTypes } from '../../settings/workOrderSettings';
import { getOrderTypeTitle } from '../../types/orderTypes';
import { getStatusOrder } from './orderListSort';

// The sections of the filter sheets. They are created whenever a sheet opens, so their texts are always in the present
// language.

type Options = { label: string; value: unknown }[];

const toSection = (sectionKey: string, title: TextKey, data: FilterSection['data']): FilterSection => ({
  sectionKey,
  title: getGlobalT()(title),
  data,
});

const toOption = (label: TextKey, value: unknown) => ({ label: getGlobalT()(label), value });

const toLabelled = (value: unknown, { Descriptions }: Pick<RecordOf<'Priority'>, 'Descriptions'>) => ({
  label: getTranslationByDescription(Descriptions),
  value,
});

/**
 * Returns a new array, so the caller's stays as it is. Labels are compared by character code and
 * not by the rules of a language: "Zone" comes before "area", because capitals have lower codes.
 * Options with equal labels keep their order.
 */
export const sortByLabel = (options: Options): Options =>
  options.toSorted((one, other) => (one.label < other.label ? -1 : Number(one.label > other.label)));

const toTypeOptions = (orderTypes: RecordOf<'OrderType'>[]) =>
  sortByLabel(orderTypes.map(type => ({ label: getOrderTypeTitle(type), value: type.OrderType })));

/**
 * Unlike order types, priorities aren't sorted by label. They stay in the order in which the
 * caller passes them.
 */
const toPriorityOptions = (priorities: RecordOf<'Priority'>[]) =>
  priorities.map(priority => toLabelled(priority.PriorityId, priority));

/** The sections for the Orders list. The Pool list adds them after its own. */
export async function getOrderSections(state: RootState): Promise<FilterSection[]> {
  const relevant = getRelevantOrderTypes(state.workOrderSettings);
  // A type without an OrderType is compared as an empty text, so it doesn't break the lookup.
  const types = Object.values(state.orderTypes).filter(({ OrderType = '' }) => relevant.includes(OrderType));
  // Only priorities that a relevant order type allows are offered. If PM02 is relevant and lists
  // "high", while "low" is listed just by PM09, which isn't relevant, the section has "high"
  // alone. Without relevant types it is empty.
  const priorityIds = types.flatMap(({ Priorities }) => Priorities ?? []);
  const priorities = Object.values(state.priority).filter(({ PriorityId = '' }) =>
    priorityIds.includes(PriorityId),
  );
  // Two statuses are left out of the sheet. The rest follow the rank from getStatusOrder and not
  // their labels. The sort works in place, but on the array that the filters have made, so the
  // state isn't changed.
  const statuses = Object.values(state.statusTypes)
    .filter(({ StatusTypeId }) => StatusTypeId !== MobileStatuses.DISPATCHED)
    .filter(({ StatusTypeId }) => StatusTypeId !== MobileStatuses.PLANNED)
    .sort((one, other) => getStatusOrder(one.StatusTypeId) - getStatusOrder(other.StatusTypeId));

  const t = getGlobalT();
  const windows = [
    { label: t('commons:week'), value: 'WEEK' },
    { label: `2 ${t('commons:weeks')}`, value: '2_WEEKS' },
    { label: t('commons:month'), value: 'MONTH' },
  ];
  // The spread takes the key, title and options from toSection, and the type makes it a radio
  // group: one window is chosen at a time, so the filter's value is a single text such as "WEEK"
  // and not a list.
  const toDateSection = (sectionKey: string, title: TextKey) => ({
    ...toSection(sectionKey, title, windows),
    type: SectionType.radioGroup,
  });
  return [
    toSection(
      'Status',
      'screens:Orders.filter.status',
      statuses.map(status => toLabelled(status.StatusTypeId, status)),
    ),
    toSection('PriorityId', 'screens:Orders.filter.priority', toPriorityOptions(priorities)),
    toDateSection('PreferredStartDate', 'screens:Orders.filter.preferredStartDate'),
    toDateSection('PreferredEndDate', 'screens:Orders.filter.preferredEndDate'),
    toDateSection('PlannedStartDate', 'screens:Orders.filter.plannedStartDate'),
    toDateSection('PlannedEndDate', 'screens:Orders.filter.plannedEndDate'),
    toSection('OrderTypeId', 'screens:Orders.filter.orderType', toTypeOptions(types)),
    ...(await getExtensionSections()),
  ];
}

/** One section for each extension field in which orders have a value. */
async function getExtensionSections(): Promise<FilterSection[]> {
  // If the definitions can't be read, the list is empty and the sheet simply has no extension
  // sections. hasField drops definitions whose property isn't an extension field, such as OrderId.
  const definitions = [...((await readDefinitions('WorkOrder'))?.values() ?? [])].filter(hasField);
  // The values of the fields are read at the same time. Promise.all answers in the order of the
  // sorted definitions, whichever read ends first. These options have no label, just the value as
  // it stands in the orders.
  const sections = sortExtensionFields(definitions, 'Property').map(async ({ Title, Property }) => ({
    sectionKey: Property,
    title: getTranslationByDescription(Title),
    data: (await readOrderValues(Property)).map(value => ({ value })),
  }));
  // This can only be decided after the reads, because a section's options are the values found. A
  // field that no order has filled would give an empty section.
  return (await Promise.all(sections)).filter(({ data }) => data.length);
}

export const getPoolSections = ({ app }: RootState) => [
  toSection('Assigned', 'commons:assigned', [toOption('commons:me', app.user.Email)]),
];

export async function getTicketSections({ ticketTypes }: RootState): Promise<FilterSection[]> {
  // This read may give undefined. The ticket sheet then still opens, but without its status
  // section.
  const found = await Api.get('StatusCategoryType', {
    selection: 'ObjectType = ?',
    selectionArgs: ['Ticket'],
  });
  // Categories keep the order given by SortingOrder, and one without it counts as 0, so it comes
  // before one with 1. Inactive ones aren't offered.
  const categories = [...(found?.values() ?? [])]
    .filter(({ IsActive }) => IsActive)
    .sort((one, other) => (one.SortingOrder ?? 0) - (other.SortingOrder ?? 0))
    .map(category => toLabelled(category.StatusCategoryTypeId, category));
  const types = Object.values(ticketTypes).map(type => toLabelled(type.TicketTypeId, type));
  // Only the status section depends on having options. The section for ticket types stays even if
  // it is empty.
  return [
    toSection('Source', 'commons:source', [
      toOption('commons:createdByMe', 'CreatedBy'),
      toOption('commons:linkedWorkOrder', 'Linked'),
    ]),
    toSection('TicketTypeId', 'commons:ticketTypes', sortByLabel(types)),
    ...(categories.length ? [toSection('StatusCategoryTypeId', 'commons:status', categories)] : []),
  ];
}

/**
 * Here all order types and priorities in the store are offered, not just the relevant ones as in
 * getOrderSections.
 */
export const getBacklogSections = ({ orderTypes, priority }: RootState) => [
  toSection('OrderTypeId', 'screens:Orders.filter.orderType', toTypeOptions(Object.values(orderTypes))),
  toSection('PriorityId', 'screens:Orders.filter.priority', toPriorityOptions(Object.values(priority))),
];

export const getSmartFormSections = () => [
  toSection('Obligation', 'screens:SmartForm.filter.obligation', [
    toOption('screens:SmartForm.filter.mandatory', 'MANDATORY'),
  ]),
];

/**
 * Several tools can share a tag, so duplicates are removed. Tags are shown as they are, without
 * translation. Without tags the section stays, but empty.
 */
export const getToolSections = ({ tools }: RootState) => [
  toSection(
    'Tags',
    'screens:ToolDetails.tags',
    distinct(Object.values(tools).flatMap(({ Tool }) => Tool.Tags ?? [])).map(tag => ({
      label: tag,
      value: tag,
    })),
  ),
];

/**
 * Written out rather than made with toSection, which needs a text key for the title.
 */
export const getAssetSections = (): FilterSection[] => [
  {
    sectionKey: 'Assets',
    title: '',
    data: [
      toOption('screens:AssetList.filter.classifications', 'CLASSIFICATIONS'),
      toOption('screens:AssetList.filter.measurementPoints', 'MEASUREMENT_POINTS'),
      toOption('screens:AssetList.filter.checklists', 'CHECKLISTS'),
    ],
  },
];

/** The section for storage locations is empty until the user has chosen organisations. */
export async function getInventorySections({ app }: RootState): Promise<FilterSection[]> {
  // The main organisation is usually among the others, too, and must be offered once. With "south"
  // and "north" in the list and "north" as the main one, the result is "south", "north".
  const ids = distinct([...(app.user.Organizations ?? []), app.user.MainOrganizationId]);
  const found = await Api.get('Organization', whereIn('OrganizationId', ids));
  const organizations = [...(found?.values() ?? [])];
  // An organisation without a record on the device, or without a name, is shown by its id, so it
  // can still be chosen.
  const nameOf = (id: string) =>
    organizations.find(({ OrganizationId }) => OrganizationId === id)?.Name || id;

  const t = getGlobalT();
  // The storage locations have to stay the third section, as filters.test.ts reads them by that
  // position. The value for the stock is the boolean true, not a text.
  return [
    toSection('IsDisabledStock', 'screens:Inventory.filter.stock', [
      toOption('screens:Inventory.filter.hideProductWithoutStock', true),
    ]),
    {
      ...toSection(
        'organizations',
        'screens:Inventory.filter.organization',
        ids.map(id => ({ label: nameOf(id), value: id })),
      ),
      subTitle: t('screens:Inventory.filter.selectOrganization'),
      type: SectionType.dropbox,
    },
    {
      ...toSection('storageLocations', 'screens:Inventory.filter.storageLocations', []),
      subTitle: t('screens:Inventory.filter.selectOrganizationForStorageLocation'),
    },
  ];
}
