import { Api, orThrow } from '~/core/api';
import { dialogs } from '~/core/dialogs';
import { logFailure } from '~/core/log';
import { createModel, store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { perSession } from '~/platform';
import type { EReport } from '~/schema';
import { makeReport } from './reportFile';
import { findBrokenOffReport, type SentReport, toReportRecords } from './reportRecords';

interface State {
  /** The drawn signatures as data URLs. */
  technicianSignature: string;
  customerSignature: string;
  /** The newest PDF file, as base64 text. */
  serviceReportBase64: string;
  /** Further people who get the report. */
  ccEmails: string[];
  /** The language of the report. Empty for the app's language. */
  language: string;
  /** The organisation that issues the report. */
  organizationId: string;
  /** The name of the customer who signs. */
  contact: string;
  /** Set from the moment in which the report is sent until the order has its new status. */
  sent?: Partial<SentReport>;
}

const initialState: State = {
  technicianSignature: '',
  customerSignature: '',
  serviceReportBase64: '',
  ccEmails: [],
  language: '',
  organizationId: '',
  contact: '',
};

/** The newest run that creates a PDF file. Older runs and those of a report that was left count no more. */
const current = perSession((): { file?: Promise<string> } => ({}));

/** The report that is prepared and signed at the end of an order. */
export const signature = createModel({
  state: initialState,

  reducers: {
    setTechnicianSignature: (state, technicianSignature: string) => ({ ...state, technicianSignature }),
    setCustomerSignature: (state, customerSignature: string) => ({ ...state, customerSignature }),
    setServiceReportBase64: (state, serviceReportBase64: string) => ({ ...state, serviceReportBase64 }),
    setCcEmails: (state, ccEmails: string[]) => ({ ...state, ccEmails }),
    setLanguage: (state, language: string) => ({ ...state, language }),
    setOrganization: (state, organizationId: string) => ({ ...state, organizationId }),
    setSent: (state, sent: Partial<SentReport> | undefined) => ({ ...state, sent }),
    /** A signature belongs to the name below it, so another name removes the customer's. */
    setSignatureContact: (state, contact: string) =>
      contact === state.contact ? state : { ...state, contact, customerSignature: '' },
    reset: () => initialState,
  },

  effects: dispatch => ({
    /** Creates the PDF file with the present signatures and recipients. The user is told of a failure. */
    async generateServiceReport({ reportType }: { reportType: EReport }, state): Promise<void> {
      const run = current();
      const file = makeReport(state, reportType);
      run.file = file;
      try {
        const base64 = await file;
        if (run.file === file) dispatch.signature.setServiceReportBase64(base64);
      } catch (failure) {
        if (run.file !== file) return;
        run.file = undefined;
        logFailure('generateServiceReport error => ', failure);
        showError((failure instanceof Error && failure.message) || 'Error generating pdf');
      }
    },

    /**
     * Stores the newest file, and a message that has the cloud send it to these people. A second try overwrites the
     * records of the first, so that nobody gets two e-mails. After a failure the user has been told, and this rejects.
     */
    async submitServiceReport({
      emails = [],
      reportType,
    }: {
      emails?: string[];
      reportType: EReport;
    }): Promise<void> {
      if (!current().file) dispatch.signature.generateServiceReport({ reportType });
      const base64 = await current().file;
      if (!base64) throw new Error('The report was left.');

      const state = store.getState();
      const { organizationId, ccEmails, sent } = state.signature;
      const t = getGlobalT();
      try {
        if (!organizationId)
          throw new Error(t('screens:Signature.organizationIdMissing', { organizationId }));
        const recipients = [...emails, ...ccEmails];
        const held = sent ?? (await findBrokenOffReport(state, reportType));
        const given = { reportType, base64, recipients, held };
        const { attachment, message } = await toReportRecords(state, given);
        const { DocumentId = '' } = attachment;
        const { MessageId = '' } = message;
        dispatch.signature.setSent({ DocumentId, MessageId });
        await orThrow(Api.patch('Attachment', attachment, DocumentId));
        await orThrow(Api.patch('Message', message, MessageId));
      } catch (failure) {
        logFailure('Cannot send the report: ', failure);
        showError(organizationId ? t('screens:Error.description') : String((failure as Error).message));
        throw failure;
      }
    },

    /**
     * Forgets the report when its screen closes. If the order didn't get its new status, the records of the report are
     * removed again.
     */
    async leaveReport(_: undefined, { signature: { sent } }): Promise<void> {
      current().file = undefined;
      dispatch.signature.reset();
      if (!sent) return;
      if (sent.MessageId) await Api.delete('Message', sent.MessageId);
      if (sent.DocumentId) await Api.delete('Attachment', sent.DocumentId);
    },
  }),
});

function showError(text: string) {
  const t = getGlobalT();
  dialogs.showAlert(t('errors:title'), text, [{ text: t('commons:confirm'), onPress: () => undefined }]);
}
