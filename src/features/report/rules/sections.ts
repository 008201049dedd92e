/*
 * Turns the written-out data of a report into a list of document nodes, one builder for each
 * section. The settings decide which builders run and in what order; a key without a builder, such
 * as Footer, adds nothing here. Tables are described by column lists that `list` lays out, other
 * sections are put together from `field`, `line` and `section`. Labels stay translation keys and
 * pictures stay unresolved until `toContent` handles the nodes.
 */
import { generateKey } from '~/core/labels';
import type { TextKey } from '~/i18n';
import type { RecordOf } from '~/schema';
import type { Node, Part } from './content';
import { bare, type Column, field, line, list, section, sectionGap, title } from './layout';
import type {
  ReportData,
  ReportedProduct,
  ReportedReading,
  ReportedTask,
  ReportedTime,
  Signatures,
} from './reportData';

type Settings = RecordOf<'ServiceReportSettings'>;
type SectionKey = keyof NonNullable<Settings['Sections']>;

/**
 * Widths act as shares: 225 of 440 gives the description about 51% of the line. With three gaps of
 * 8 the columns need 464 of the 478 points, so a wider column has to take its room from the
 * description.
 */
const products: Column<ReportedProduct>[] = [
  { title: 'serviceReport:productConfirmation.productNumber', width: 90, value: row => row.productNumber },
  { title: 'serviceReport:productConfirmation.description', width: 225, value: row => row.description },
  { title: 'serviceReport:productConfirmation.amount', width: 65, value: row => row.quantity },
  { title: 'serviceReport:productConfirmation.unit', width: 60, value: row => row.unit },
];

/**
 * Seven columns need 382 points and six gaps 48, together 430 of 478. The initials have no title,
 * so their head cell is empty.
 */
const times: Column<ReportedTime>[] = [
  { width: 20, value: row => row.initials },
  { title: 'serviceReport:timeConfirmation.task', width: 40, value: row => row.taskId },
  { title: 'serviceReport:timeConfirmation.date', width: 96, value: row => row.date },
  { title: 'serviceReport:timeConfirmation.serviceType', width: 66, value: row => row.type },
  { title: 'serviceReport:timeConfirmation.startTime', width: 48, value: row => row.startTime },
  { title: 'serviceReport:timeConfirmation.endTime', width: 58, value: row => row.endTime },
  { title: 'serviceReport:timeConfirmation.duration', width: 54, value: row => row.duration },
];

const followUpTasks: Column<ReportedTask>[] = [
  { title: 'serviceReport:followUpTasks.title', width: 90, value: row => row.number },
  { title: 'serviceReport:followUpTasks.comment', width: 350, value: row => row.comment },
];

const readings: Column<ReportedReading>[] = [
  { title: 'serviceReport:measuringDocuments.id', width: 90, value: row => row.id },
  { title: 'serviceReport:measuringDocuments.description', width: 180, value: row => row.description },
  { title: 'serviceReport:measuringDocuments.value', width: 85, value: row => row.value },
  { title: 'serviceReport:measuringDocuments.limit', width: 75, value: row => row.limits },
];

/** The note of a time, and a gap after the last time of a day. */
const belowTime = ({ comment, date }: ReportedTime, next?: ReportedTime): Part[] => [
  ...(comment
    ? [
        {
          margin: [0, 4, 0, 0],
          text: [{ $label: 'serviceReport:timeConfirmation.comment', style: 'desc' } as const, comment],
        },
      ]
    : []),
  ...(next && next.date !== date ? [{ text: ' ' }] : []),
];

/**
 * Two blocks side by side at 40 to 60, kept together on one page. An empty external id falls back
 * to the order's own id.
 */
const getBusinessPartnerDetails = (data: ReportData): Part => {
  const { contactDetails, customerDetails, technicianDetails } = data;
  const rows: [TextKey, string][] = [
    ['serviceReport:businessPartnerDetails.orderId', data.externalId || data.orderId],
    ['serviceReport:businessPartnerDetails.contact', contactDetails.contact],
    ['serviceReport:businessPartnerDetails.phoneNumber', contactDetails.phone],
    ['serviceReport:businessPartnerDetails.email', contactDetails.email],
    ['serviceReport:businessPartnerDetails.date', data.date],
    ['serviceReport:businessPartnerDetails.technician', technicianDetails.name],
  ];
  const address: Part = { text: customerDetails.address, margin: [8, 5, 0, 0] };
  // The 40 is the label's share within the right block, not of the whole page.
  const facts = rows.map(([key, text]) => field(key, text, 40));
  return {
    ...line([
      { width: 40, stack: [title('serviceReport:businessPartnerDetails.title'), address] },
      { width: 60, stack: [title('serviceReport:businessPartnerDetails.generalInformation'), ...facts] },
    ]),
    margin: [25, sectionGap, 10, 0],
    unbreakable: true,
  };
};

/**
 * One row for each comment, so a long one can be split without the others: 1800 characters without
 * line breaks count as 26 lines, which is over the limit of 25. Without comments only the title is
 * left.
 */
const getOrderDetails = ({ comments }: ReportData): Part =>
  section(
    'serviceReport:orderDetails.title',
    comments.map(text => ({ text, style: 'value' })),
  );

function getAssetDetails({ asset, assetLocation }: ReportData): Part[] {
  const places: [TextKey, ReportData['asset']][] = [
    ['serviceReport:assetDetails.machine', asset],
    ['serviceReport:assetDetails.machineLocation', assetLocation],
  ];
  // A description or a number is enough to show a place; blanks alone count as empty. If neither
  // place is known, a single section with a message stands in for both.
  const known = places.filter(([, { description, assetId }]) => description.trim() || assetId.trim());
  if (!known.length)
    return [
      section('serviceReport:assetDetails.machine', [
        { $translation: 'serviceReport:assetDetails.noDataMessage', style: 'value' },
      ]),
    ];
  // Each `field` is a line of its own with label and value, and the added width makes it half of
  // the outer line.
  return known.map(([key, { description, assetId }]) =>
    section(key, [
      line([
        { ...field('serviceReport:assetDetails.description', description, 30), width: 50 },
        { ...field('serviceReport:assetDetails.number', generateKey(assetId), 20), width: 50 },
      ]),
    ]),
  );
}

/**
 * Pictures and names are two rows of one table, so each name lies below its signature. An empty
 * signature becomes a blank text in `toContent`, which keeps the row and leaves the name in place.
 */
function getSignature(
  { contactDetails, customerDetails, date, technicianDetails }: ReportData,
  { customer, technician }: Signatures,
): Part {
  // Used in both rows; `toContent` copies it for each, so the PDF library never writes into a
  // shared object.
  const gap: Part = { text: '', border: bare };
  const picture = (image: string): Part => ({ image, width: 120, border: bare });
  // Only the top border is drawn, as the line to sign on.
  const name = (text: string): Part => ({ text, style: 'signature', border: [false, true, false, false] });
  // An empty city leaves the date alone, without a comma before it.
  const place = [customerDetails.city, date].filter(Boolean).join(', ');
  return {
    margin: [25, sectionGap, 25, 0],
    // A signature stays on the page of its name.
    unbreakable: true,
    stack: [
      title('serviceReport:signature.title'),
      {
        table: {
          widths: ['35%', '28%', '37%'],
          body: [
            [picture(customer), gap, picture(technician)],
            [name(contactDetails.contact), gap, name(technicianDetails.name)],
          ],
        },
      },
      { text: place, style: 'signature', margin: [10, 10, 10, 10] },
    ],
  };
}

/**
 * Each cc address begins a new line within one value. Without any, the row is left out, while the
 * main recipient's row stays even if it is empty.
 */
const getEmails = ({ emailAddresses: { to, cc } }: ReportData): Part =>
  section('serviceReport:email.title', [
    field('serviceReport:email.sendTo', to, 20),
    ...(cc.length ? [field('serviceReport:email.cc', cc.join(',\n '), 20)] : []),
  ]);

/** The sections in their usual order. */
const builders: { [Key in SectionKey]?: (data: ReportData, signatures: Signatures) => Node } = {
  BusinessPartner: getBusinessPartnerDetails,
  Details: getOrderDetails,
  Asset: getAssetDetails,
  Product: data => list('serviceReport:productConfirmation.title', products, data.productConfirmations),
  // `belowTime` compares a time with the next one only, so the times must arrive ordered by day
  // for the gaps to separate days.
  TimeConfirmation: data =>
    list('serviceReport:timeConfirmation.title', times, data.timeConfirmations, belowTime),
  FollowUpTask: data => list('serviceReport:followUpTasks.title', followUpTasks, data.followUpTasks),
  MeasuringDocument: data =>
    list('serviceReport:measuringDocuments.title', readings, data.measuringDefinitions),
  Signature: getSignature,
  Emails: getEmails,
};

/** The sections of a report, in the order of the settings. Without settings there are all but that of the asset. */
export const getServiceReport = (data: ReportData, signatures: Signatures, settings?: Settings): Node[] =>
  sectionsOf(settings).flatMap(key => builders[key]?.(data, signatures) ?? []);

/**
 * Without settings the order of the keys in `builders` counts. Settings that have no `Sections`
 * give an empty report, not the usual one.
 */
function sectionsOf(settings?: Settings): SectionKey[] {
  if (!settings) return (Object.keys(builders) as SectionKey[]).filter(key => key !== 'Asset');
  // A section without a position goes last: positions 2, none and 1 give 1, 2, none.
  const place = (section: { OrderPosition?: number }) => section.OrderPosition ?? Number.POSITIVE_INFINITY;
  // Equal places are compared first, since infinity minus infinity is NaN and no valid order. They
  // keep the order they have in the settings.
  return (
    Object.entries(settings.Sections ?? {}) as [SectionKey, { OrderPosition?: number; IsVisible?: boolean }][]
  )
    .filter(([, { IsVisible }]) => IsVisible)
    .toSorted(([, one], [, other]) => (place(one) === place(other) ? 0 : place(one) - place(other)))
    .map(([key]) => key);
}
