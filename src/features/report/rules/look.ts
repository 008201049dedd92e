import type { RecordOf } from '~/schema';
import type { Node, Part } from './content';

type Settings = RecordOf<'ServiceReportSettings'>;
type Organization = RecordOf<'Organization'>;

/** A picture for the header, as a data URL. */
export interface Logo {
  address: string;
  /** Whether it is more than twice as wide as it is high. */
  isLong: boolean;
}

const bare = [false, false, false, false];
const green = '#4BC676';

/** The styles of all reports, in the organisation's colours. */
export function getStyles(colors: Settings['Colors'] = {}) {
  const title = colors.TitleTextColor || green;
  const section = colors.SectionBackgroundColor || '#FAFAFA';
  const text = colors.SectionTextColor || '#08140C';
  const fillColor = colors.HeadFootBackgroundColor || green;
  const color = colors.HeadFootTextColor || '#FFFFFF';
  return {
    title: { fontSize: 16, color: title, bold: true, margin: [0, 0, 0, 10] },
    greyBackground: { fillColor: section },
    desc: { fontSize: 10, color: '#AAAAAA', margin: [0, 5, 0, 5] },
    standard: { fontSize: 10 },
    value: { fontSize: 10, margin: [0, 5, 0, 5] },
    tableHeader: { fontSize: 10, bold: true, margin: [0, 3, 0, 3] },
    tableValue: { fontSize: 10, margin: [0, 10, 0, 0] },
    signature: { fontSize: 8, margin: [0, 0, 5, 0] },
    header: { fillColor, color, fontSize: 20 },
    footer: { fillColor, color, fontSize: 8 },
    headline: { color: title, fontSize: 15, bold: true, margin: [0, 0, 0, 8] },
    content: { fontSize: 11, color: text },
    smallContent: { fontSize: 8 },
    contentLabel: { color: title },
    sectionBackground: { fillColor: section },
    tableContent: { margin: [0, 2, 0, 2], fillColor: section },
    tableText: { margin: [0, 2, 20, 2], color: text },
    grey: { color: section },
    comments: { margin: [0, 0, 20, 0], color: text },
  };
}

const line = (fontSize: number, more?: Part): Part => ({ text: ' ', fontSize, border: bare, ...more });

/** Lies behind all cells of a bar, since viewers leave fine lines between the grounds of single cells. */
const bar = (style: string, table: Part['table']): Part => ({
  style,
  layout: 'noBorders',
  table: { widths: ['100%'], body: [[{ table, margin: [0, -2, 0, -2] }]] },
});

export const headerHeight = 70;

/** The bar at the top of each page: the report's title, and the organisation's logo. */
export const buildReportHeader = (logo?: Logo): Node =>
  bar('header', {
    widths: ['25%', '50%', '25%'],
    body: [
      [
        { text: '', border: bare },
        {
          border: bare,
          alignment: 'center',
          table: {
            widths: ['100%'],
            body: [[line(5)], [{ $translation: 'serviceReport:title', border: bare }], [line(4)]],
          },
        },
        {
          border: bare,
          image: logo?.address ?? '',
          fit: [140, 50],
          alignment: 'center',
          margin: [0, logo?.isLong ? 10 : 0, 0, 0],
        },
      ],
    ],
  });

export const footerHeight = 40;

/** The bar at the bottom of each page: the organisation's address, and the page number. */
export function buildReportFooter(organization?: Organization, settings?: Settings): Node {
  if (settings && !settings.Sections?.Footer?.IsVisible) return { text: '' };
  const space = () => [line(4, { colSpan: 3, alignment: 'center' }), line(4), line(4)];
  return bar('footer', {
    widths: ['10%', '80%', '10%'],
    body: [
      space(),
      [
        { text: '', border: bare },
        { text: formatOrganizationLine(organization), alignment: 'center', border: bare },
        { isPageNumber: true, border: bare },
      ],
      space(),
    ],
  });
}

/** Name and address in one line: "North - Dock Road 5, 1010 Linz" */
export function formatOrganizationLine({ Name = '', Address = {} }: Organization = {}): string {
  const { Street, StreetNumber, PostalCode, City } = Address;
  const join = (parts: (string | undefined)[], by: string) => parts.filter(Boolean).join(by);
  const address = join([join([Street, StreetNumber], ' '), join([PostalCode, City], ' ')], ', ');
  return join([Name, address], ' - ');
}
