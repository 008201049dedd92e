import { Api } from '~/core/api';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { selectCurrentWosa, selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { UtilsManager } from '~/platform';
import { EReport, type RecordOf } from '~/schema';
import { selectServiceReportSettings } from './serviceReportSettings';

/** The ids of a sent report: the file, and the message that the cloud turns into an e-mail. */
export interface SentReport {
  DocumentId: string;
  MessageId: string;
}

const documentTypes = {
  [EReport.SERVICE_REPORT]: 'SERVICE_REPORT',
  [EReport.DAILY]: 'Daily Report',
} as const;

/**
 * Finds a report that was sent for an end of the order that never came, since the app was closed before the new status
 * was stored. Only the leader of an order changes its status, so for co-workers this can't be told.
 */
export async function findBrokenOffReport(
  state: RootState,
  reportType: EReport,
): Promise<Partial<SentReport>> {
  const { WorkOrderSchedulingAssignmentId: id = '' } = selectCurrentWosa(state);
  if (!selectWosaLeader(state)) return {};
  const status = await Api.getOrThrow('Status', id);
  // The cloud may have got it already. A co-worker's report is another one.
  const reports = await Api.getOrThrow('Attachment', {
    selection: 'WorkOrderSchedulingAssignmentId = ? AND DocumentType = ? AND TimeStamp > ?',
    selectionArgs: [id, documentTypes[reportType], status?.ChangeControl?.TimeStamp ?? 0],
  });
  const isOwn = ({ ChangeControl }: RecordOf<'Attachment'>) => ChangeControl?.UserId === state.app.user.Email;
  const [DocumentId] = [...reports].find(([, report]) => isOwn(report)) ?? [];
  if (!DocumentId) return {};
  const messages = await Api.getOrThrow('Message', {
    selection: 'ObjectId = ?',
    selectionArgs: [DocumentId],
  });
  return { DocumentId, MessageId: [...messages.keys()][0] };
}

interface Given {
  reportType: EReport;
  /** The file as base64 text. */
  base64: string;
  recipients: string[];
  /** The ids of an earlier try. */
  held: Partial<SentReport>;
}

export async function toReportRecords(state: RootState, { reportType, base64, recipients, held }: Given) {
  const { OrderId = '', WorkOrderSchedulingAssignmentId } = selectCurrentWosa(state);
  const { organizationId: OrganizationId } = state.signature;
  const settings = selectServiceReportSettings(state);
  const DocumentId = held.DocumentId ?? (await UtilsManager.generateUUID());
  const MessageId = held.MessageId ?? (await UtilsManager.generateUUID());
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
  return { attachment, message };
}
