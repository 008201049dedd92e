/*
 * Prepares the records for a finished report without saving them: an attachment that carries the
 * file, and a message whose ObjectId is the DocumentId of that attachment. Both ids are generated
 * here, and the caller gets both changes together, since the message means nothing without its
 * attachment.
 */
import { type Change, changeOf } from '~/core/api';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { selectCurrentWosa } from '~/models/orders/workOrderSchedulingAssignment';
import { UtilsManager } from '~/platform';
import { EReport, type RecordOf } from '~/schema';
import { selectServiceReportSettings } from './serviceReportSettings';

/**
 * Only the daily report has the same text here as in its Description, so neither can be derived
 * from the other.
 */
const documentTypes = {
  [EReport.SERVICE_REPORT]: 'SERVICE_REPORT',
  [EReport.DAILY]: 'Daily Report',
} as const;

interface Given {
  reportType: EReport;
  /** The file as base64 text. */
  base64: string;
  /**
   * The message keeps them as a list, the attachment as one text joined by semicolons.
   */
  recipients: string[];
}

/** The changes that store a report, and a message with which the cloud sends it to these people. */
export async function toReportChanges(
  state: RootState,
  { reportType, base64, recipients }: Given,
): Promise<Change[]> {
  const { OrderId = '', WorkOrderSchedulingAssignmentId } = selectCurrentWosa(state);
  const { organizationId: OrganizationId } = state.signature;
  const settings = selectServiceReportSettings(state);
  const DocumentId = await UtilsManager.generateUUID();
  const MessageId = await UtilsManager.generateUUID();
  // Base64 writes three bytes as four characters and fills up the last group with equals signs.
  // Eight characters that end in two of them hold 8 * 3 / 4 - 2 = 4 bytes.
  const padding = base64.endsWith('==') ? 2 : base64.endsWith('=') ? 1 : 0;

  const attachment: RecordOf<'Attachment'> = {
    DocumentId,
    Data: `data:application/pdf;base64,${base64}`,
    Description: reportType === EReport.DAILY ? 'Daily Report' : 'Service Report',
    DocumentType: documentTypes[reportType],
    Extension: 'pdf',
    OrganizationId,
    MetaInformation: {
      MimeType: 'application/pdf',
      OrderId,
      Size: String((base64.length * 3) / 4 - padding),
    },
    ObjectId: OrderId,
    ObjectType: 'WorkOrder',
    WorkOrderSchedulingAssignmentId,
    Emails: recipients.join(';'),
  };
  const message: RecordOf<'Message'> = {
    MessageId,
    Status: 'PENDING',
    ObjectId: DocumentId,
    ObjectType: 'Attachment',
    OrganizationId,
    Recipients: recipients,
    Subject: getTranslationByDescription(settings?.MessageSubject?.Descriptions),
    Content: getTranslationByDescription(settings?.MessageBody?.Descriptions),
  };
  return [changeOf('Attachment', DocumentId, attachment), changeOf('Message', MessageId, message)];
}
