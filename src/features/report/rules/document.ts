import type { PdfDefinition } from '~/device/pdf/makePdf';
import type { RecordOf } from '~/schema';
import { type Node, type Part, toContent } from './content';
import { type FormEntry, toFormValues } from './formEntries';
import { marks } from './layout';
import {
  buildReportFooter,
  buildReportHeader,
  footerHeight,
  getStyles,
  headerHeight,
  type Logo,
} from './look';

interface Given {
  /** The sections. Their marks refer to `data` and `forms`. */
  content: Node[];
  data: object;
  forms?: FormEntry[];
  /** The language of all labels. */
  language: string;
  settings?: RecordOf<'ServiceReportSettings'>;
  organization?: RecordOf<'Organization'>;
  logo?: Logo;
  title?: string;
}

/** A node and the pages on which it stands. */
type Placed = Part & { pageNumbers: number[] };

interface Around {
  getFollowingNodesOnPage(): Placed[];
}

/** The pages of a document, with the organisation's header and footer, for the PDF library. */
export function toPdfDefinition({ content, data, forms = [], ...given }: Given): PdfDefinition {
  const { language, settings, organization, logo, title = '' } = given;
  const source = { language, data, forms: toFormValues(forms, data, language) };
  const onEachPage = (node: Node) => (currentPage: number, pageCount: number) =>
    toContent(node, { language, data: { ...data, meta: { currentPage, pageCount } } });

  return {
    info: {
      title,
      author: 'Vantorin Corvane GmbH',
      subject: `automatically generated pdf document by Lumenfold SmartForms generator. Generated at: ${new Date().toISOString()}`,
      keywords: 'Lumenfold, Vantorin Corvane GmbH, SmartForms',
    },
    header: onEachPage(buildReportHeader(logo)),
    footer: onEachPage(buildReportFooter(organization, settings)),
    content: toContent(content, source),
    pageMargins: [20, headerHeight, 20, footerHeight],
    pageSize: 'A4',
    styles: getStyles(settings?.Colors),
    // A group of nodes starts on a new page if it doesn't fit on this one, and a section if only its title does.
    pageBreakBefore: ({ id, table, style, pageNumbers }: Placed, { getFollowingNodesOnPage }: Around) =>
      pageNumbers.length > 1 &&
      ([id, table?.id].includes('group') ||
        (style === marks.section && !getFollowingNodesOnPage().some(node => node.style === marks.row))),
  } as unknown as PdfDefinition;
}
