import { dateTime } from '~/core/dateTime';
import { groupBy } from '~/core/helpers/lists';
import { generateKey } from '~/core/labels';
import type { TextKey } from '~/i18n';
import type { RecordOf } from '~/schema';
import type { Node, Part } from './content';
import type { ReportData, Signatures } from './reportData';

type Settings = RecordOf<'ServiceReportSettings'>;
type SectionKey = keyof NonNullable<Settings['Sections']>;

const bare = [false, false, false, false];
const label = ($translation: TextKey, style = 'desc'): Part => ({ $translation, style, border: bare });
const value = (text: string, style = 'value'): Part => ({ text, style, border: bare });
const gap = (style?: string): Part => ({ text: '', border: bare, style });
const gaps = (count: number) => Array.from({ length: count }, () => gap());
const head = ($translation: TextKey): Part => ({
  $translation,
  style: 'tableHeader',
  border: [false, true, false, true],
});
const cells = (texts: string[]) => texts.map(text => value(text, 'tableValue'));
const today = () => dateTime().toDateFormat();

/** A section with its title above its content. `more` applies to the whole section. */
const frame = (title: TextKey, margin: number[], content: Part, more?: Part): Node[] => [
  {
    margin: 10,
    headlineLevel: 1,
    ...more,
    table: {
      widths: '*',
      body: [
        [{ $translation: title, style: ['title', 'greyBackground'], margin: 10, border: bare }],
        [{ style: 'greyBackground', border: bare, margin, ...content }],
      ],
    },
  },
];

const wide = [20, 0, 20, 10];

function getBusinessPartnerDetails(data: ReportData): Node[] {
  const { contactDetails, customerDetails, technicianDetails } = data;
  const title = ($translation: TextKey, margin: number[]): Part => ({
    $translation,
    style: 'title',
    margin,
    border: bare,
  });
  const rows: [TextKey, string][] = [
    ['serviceReport:businessPartnerDetails.orderId', data.externalId || data.orderId],
    ['serviceReport:businessPartnerDetails.contact', contactDetails.contact],
    ['serviceReport:businessPartnerDetails.phoneNumber', contactDetails.phone],
    ['serviceReport:businessPartnerDetails.email', contactDetails.email],
    ['serviceReport:businessPartnerDetails.date', today()],
    ['serviceReport:businessPartnerDetails.technician', technicianDetails.name],
  ];
  return [
    {
      table: {
        widths: ['40%', '60%'],
        body: [
          [
            title('serviceReport:businessPartnerDetails.title', [20, 10, 0, 0]),
            title('serviceReport:businessPartnerDetails.generalInformation', [5, 10, 0, 10]),
          ],
          [
            {
              border: bare,
              margin: [24, 5, 0, 10],
              table: { body: [[value(customerDetails.address, 'main')]] },
            },
            {
              border: bare,
              table: { widths: ['40%', '60%'], body: rows.map(([key, text]) => [label(key), value(text)]) },
            },
          ],
        ],
      },
    },
  ];
}

const getOrderDetails = ({ comments }: ReportData): Node[] =>
  frame('serviceReport:orderDetails.title', wide, {
    text: comments.join('\n\n'),
    style: ['standard', 'greyBackground'],
  });

function getAssetDetails({ asset, assetLocation }: ReportData): Node[] {
  const places: [TextKey, ReportData['asset']][] = [
    ['serviceReport:assetDetails.machine', asset],
    ['serviceReport:assetDetails.machineLocation', assetLocation],
  ];
  const known = places.filter(([, { description, assetId }]) => description.trim() || assetId.trim());
  const style = ['title', 'greyBackground'];
  const field = (margin: number[], widths: string[], key: TextKey, text: string): Part => ({
    style: 'greyBackground',
    border: bare,
    margin,
    table: { widths, body: [[label(key), value(text)]] },
  });
  if (!known.length)
    return frame('serviceReport:assetDetails.machine', [14, 0, 10, 10], {
      table: { widths: ['100%'], body: [[label('serviceReport:assetDetails.noDataMessage', 'value')]] },
    });
  return known.map(([title, { description, assetId }]) => ({
    margin: 10,
    unbreakable: true,
    table: {
      widths: ['50%', '50%'],
      body: [
        [
          { $translation: title, style, margin: 10, border: bare },
          { text: '', style, border: bare },
        ],
        [
          field([14, 0, 10, 10], ['30%', '70%'], 'serviceReport:assetDetails.description', description),
          field([20, 0, 10, 10], ['15%', '85%'], 'serviceReport:assetDetails.number', generateKey(assetId)),
        ],
      ],
    },
  }));
}

const getProductConfirmation = ({ productConfirmations }: ReportData): Node[] =>
  frame('serviceReport:productConfirmation.title', wide, {
    table: {
      headerRows: 1,
      widths: ['20%', '50%', '15%', '15%'],
      body: [
        [
          head('serviceReport:productConfirmation.productNumber'),
          head('serviceReport:productConfirmation.description'),
          head('serviceReport:productConfirmation.amount'),
          head('serviceReport:productConfirmation.unit'),
        ],
        ...productConfirmations.map(({ productNumber, description, quantity, unit }) =>
          cells([productNumber, description, quantity, unit]),
        ),
      ],
    },
  });

function getTimeConfirmation({ timeConfirmations }: ReportData): Node[] {
  const rows = Array.from(groupBy(timeConfirmations, ({ date }) => date).values(), times => [
    ...times.flatMap(({ initials, taskId, date, type, startTime, endTime, duration, comment }) => {
      const row = cells([initials, taskId, date, type, startTime, endTime, duration]);
      return comment ? [row, noteOf(comment)] : [row];
    }),
    gaps(7),
  ]);
  return frame('serviceReport:timeConfirmation.title', wide, {
    table: {
      headerRows: 1,
      widths: ['10%', '10%', '15%', '20%', '15%', '15%', '15%'],
      body: [
        [
          { text: '', style: 'tableHeader', border: [false, true, false, true] },
          head('serviceReport:timeConfirmation.task'),
          head('serviceReport:timeConfirmation.date'),
          head('serviceReport:timeConfirmation.serviceType'),
          head('serviceReport:timeConfirmation.startTime'),
          head('serviceReport:timeConfirmation.endTime'),
          head('serviceReport:timeConfirmation.duration'),
        ],
        ...rows.flat(),
      ],
    },
  });
}

/** A line below a time, across all columns. */
const noteOf = (comment: string): Part[] => [
  {
    colSpan: 7,
    border: bare,
    style: 'tableValue',
    text: [
      { $translation: 'serviceReport:timeConfirmation.comment', style: 'desc' },
      { text: ': ', style: 'desc' },
      { text: comment },
    ],
  },
  ...gaps(6),
];

const getFollowUpTasks = ({ followUpTasks }: ReportData): Node[] =>
  frame('serviceReport:followUpTasks.title', wide, {
    table: {
      headerRows: 1,
      widths: ['20%', '76%'],
      body: [
        [head('serviceReport:followUpTasks.title'), head('serviceReport:followUpTasks.comment')],
        ...followUpTasks.map(({ comment }, index) => cells([String(index + 1), comment])),
      ],
    },
  });

const getMeasuringDocuments = ({ measuringDefinitions }: ReportData): Node[] =>
  frame('serviceReport:measuringDocuments.title', wide, {
    table: {
      headerRows: 1,
      widths: ['20%', '40%', '20%', '16%'],
      body: [
        [
          head('serviceReport:measuringDocuments.id'),
          head('serviceReport:measuringDocuments.description'),
          head('serviceReport:measuringDocuments.value'),
          head('serviceReport:measuringDocuments.limit'),
        ],
        ...measuringDefinitions.map(({ id, description, value, unit, limits }) =>
          cells([id, description, `${value} ${unit}`, limits]),
        ),
      ],
    },
  });

function getSignature(
  { contactDetails, customerDetails, technicianDetails }: ReportData,
  { customer, technician }: Signatures,
): Node[] {
  const picture = (image: string): Part => ({ image, width: 120, border: bare });
  const name = (text: string): Part => ({ text, style: 'signature', border: [false, true, false, false] });
  const place = [customerDetails.city, today()].filter(Boolean).join(', ');
  return [
    {
      margin: 10,
      // A signature stays on the page of its name.
      unbreakable: true,
      table: {
        widths: ['3%', '32%', '28%', '30%', '7%'],
        body: [
          [{ ...label('serviceReport:signature.title', 'title'), colSpan: 5, margin: 10 }, ...gaps(4)],
          [gap(), picture(customer), gap(), picture(technician), gap()],
          [
            gap(),
            name(contactDetails.contact),
            gap('signature'),
            name(technicianDetails.name),
            gap('signature'),
          ],
          [{ ...value(place, 'signature'), colSpan: 5, margin: [20, 10, 10, 10] }, ...gaps(4)],
        ],
      },
    },
  ];
}

function getEmails({ emailAddresses: { to, cc } }: ReportData): Node[] {
  const body = [[label('serviceReport:email.sendTo'), value(to)]];
  if (cc.length) body.push([label('serviceReport:email.cc'), value(cc.join(',\n '))]);
  const content = { table: { widths: ['20%', '76%'], body } };
  return frame('serviceReport:email.title', [14, 0, 20, 10], content, { unbreakable: true });
}

/** The sections in their usual order. */
const builders: { [Key in SectionKey]?: (data: ReportData, signatures: Signatures) => Node[] } = {
  BusinessPartner: getBusinessPartnerDetails,
  Details: getOrderDetails,
  Asset: getAssetDetails,
  Product: getProductConfirmation,
  TimeConfirmation: getTimeConfirmation,
  FollowUpTask: getFollowUpTasks,
  MeasuringDocument: getMeasuringDocuments,
  Signature: getSignature,
  Emails: getEmails,
};

/** The sections of a report, in the order of the settings. Without settings there are all but that of the asset. */
export function getServiceReport(data: ReportData, signatures: Signatures, settings?: Settings): Node[] {
  return sectionsOf(settings).map(key => ({ stack: builders[key]?.(data, signatures) ?? [] }));
}

function sectionsOf(settings?: Settings): SectionKey[] {
  if (!settings) return (Object.keys(builders) as SectionKey[]).filter(key => key !== 'Asset');
  const place = (section: { OrderPosition?: number }) => section.OrderPosition ?? Number.POSITIVE_INFINITY;
  return (
    Object.entries(settings.Sections ?? {}) as [SectionKey, { OrderPosition?: number; IsVisible?: boolean }][]
  )
    .filter(([, { IsVisible }]) => IsVisible)
    .toSorted(([, one], [, other]) => (place(one) === place(other) ? 0 : place(one) - place(other)))
    .map(([key]) => key);
}
