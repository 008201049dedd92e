import type { PdfDefinition } from '~/device/pdf/makePdf';
import type { RecordOf } from '~/schema';
import { type Node, toContent } from './content';
import { type FormEntry, toFormValues } from './formEntries';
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

/** The pages of a document, with the organisation's header and footer, for the PDF library. */
export function toPdfDefinition({ content, data, forms = [], ...given }: Given): PdfDefinition {
  const { language, settings, organization, logo, title = '' } = given;
  const source = { language, data, forms: toFormValues(forms, data, language) };

  return {
    info: {
      title,
      author: 'Vantorin Corvane GmbH',
      subject: `automatically generated pdf document by Lumenfold SmartForms generator. Generated at: ${new Date().toISOString()}`,
      keywords: 'Lumenfold, Vantorin Corvane GmbH, SmartForms',
    },
    header: toContent(buildReportHeader(logo), source),
    footer: toContent(buildReportFooter(organization, settings), source),
    content: toContent(content, source),
    pageMargins: [20, headerHeight, 20, footerHeight],
    pageSize: 'A4',
    styles: getStyles(settings?.Colors),
  } as unknown as PdfDefinition;
}
