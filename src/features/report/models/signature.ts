import type { Change } from '~/core/api';
import { dialogs } from '~/core/dialogs';
import { logFailure } from '~/core/log';
import { orReport } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { perSession } from '~/platform';
import type { EReport } from '~/schema';
import { makeReport } from './reportFile';
import { toReportChanges } from './reportRecords';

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
  /** When the report was opened. It tells of that day, also if it is signed after midnight. */
  openedAt?: number;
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

interface Current {
  /** The newest run that creates a PDF file. Older runs and those of a report that was left count no more. */
  file?: Promise<string>;
  /** The state with the records of the last file that could be seen before the first signature. */
  seen?: RootState;
}

const current = perSession((): Current => ({}));

export const isSigned = ({ signature }: RootState) =>
  Boolean(signature.technicianSignature || signature.customerSignature);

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
    /** The customer's signature stays, since the user may just be correcting the name below it. */
    setSignatureContact: (state, contact: string) => ({ ...state, contact }),
    setOpenedAt: (state, openedAt: number) => ({ ...state, openedAt }),
    reset: () => initialState,
  },

  effects: dispatch => ({
    /**
     * Creates the PDF file with the present signatures and recipients. Once somebody has signed, its records stay as they
     * were seen before, whatever a sync brings. The user is told of a failure.
     */
    async generateServiceReport({ reportType }: { reportType: EReport }, state): Promise<void> {
      const run = current();
      const records = (isSigned(state) && run.seen) || state;
      // Somebody may sign before there is any file. Then this one counts.
      if (!state.signature.serviceReportBase64) run.seen = records;
      const file = makeReport(withRecordsOf(records, state), reportType);
      run.file = file;
      try {
        const base64 = await file;
        if (run.file !== file) return;
        // Somebody who has signed meanwhile has only seen the earlier file.
        if (!isSigned(store.getState())) run.seen = records;
        dispatch.signature.setServiceReportBase64(base64);
      } catch (failure) {
        if (run.file !== file) return;
        run.file = undefined;
        logFailure('generateServiceReport error => ', failure);
        showError((failure instanceof Error && failure.message) || 'Error generating pdf');
      }
    },

    /**
     * Hands the newest file to `store`, with a message that has the cloud send it to these people: they are stored
     * together with the new status of the order. If the report can't be made, the user is told, and this rejects.
     */
    async submitServiceReport({
      emails = [],
      reportType,
      store: storeReport,
    }: {
      emails?: string[];
      reportType: EReport;
      store: (report: Change[]) => Promise<unknown>;
    }): Promise<void> {
      if (!current().file) dispatch.signature.generateServiceReport({ reportType });
      const base64 = await current().file;
      if (!base64) throw new Error('The report was left.');

      const state = store.getState();
      const { organizationId, ccEmails } = state.signature;
      if (!organizationId) {
        const text = getGlobalT()('screens:Signature.organizationIdMissing', { organizationId });
        showError(text);
        throw new Error(text);
      }
      const recipients = [...emails, ...ccEmails];
      await storeReport(await orReport(toReportChanges(state, { reportType, base64, recipients })));
    },

    /** Forgets the report when its screen closes. */
    async leaveReport(): Promise<void> {
      Object.assign(current(), { file: undefined, seen: undefined });
      dispatch.signature.reset();
    },
  }),
});

/** The present state of the report, its recipients and its look, with the records of an earlier state. */
const withRecordsOf = (
  earlier: RootState,
  { address, app, organization, serviceReportSettings, signature }: RootState,
): RootState => ({ ...earlier, address, app, organization, serviceReportSettings, signature });

function showError(text: string) {
  const t = getGlobalT();
  dialogs.showAlert(t('errors:title'), text, [{ text: t('commons:confirm'), onPress: () => undefined }]);
}
