/*
 * Leads the user through the wizard that ends an order with a report. The signature model in the
 * store holds what is entered, and the components of the steps write to it. This screen decides
 * which steps there are, when one may be left and when the file is generated: after the settings
 * and again after the recipients, each time right before a preview. The last step submits the
 * report and passes on the route's callback to store it.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { KeyboardAwareScrollView } from '~/components';
import { FormInputs, useUnsavedInput } from '~/components/form';
import { StepperAccordion, type StepperStep } from '~/components/StepperAccordion';
import { type RootState, store } from '~/core/store';
import { DEFAULT_LANGUAGE, getLanguage, getLanguages, useTranslation } from '~/i18n';
import { selectOrder } from '~/models/orders/orders';
import { selectContactAddress } from '~/models/people/address';
import { selectContact } from '~/models/people/contacts';
import { getUserName } from '~/models/people/users';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { EReport, ERoute } from '~/schema';
import { getFullName, getMainAddressId } from '../models/reportData';
import { selectServiceReportSettings } from '../models/serviceReportSettings';
import { isSigned } from '../models/signature';
import { EmailDispatchSetup } from './EmailDispatchSetup';
import { ReportPreview } from './ReportPreview';
import { SignaturePadCard } from './SignaturePadCard';
import { SignatureUserSettings } from './SignatureUserSettings';

const { TextInput } = FormInputs;

/** The report at the end of an order, in steps: settings, preview, signatures, recipients and the final preview. */
export function SignatureScreen() {
  const { t } = useTranslation('screens:Signature');
  const { reportType, callback } = useRouteParams(ERoute.SIGNATURE);
  const navigation = useNavigation();
  const { signature } = store.dispatch;
  const report = useSelector((state: RootState) => state.signature);
  const user = useSelector(({ app }: RootState) => app.user);
  const isSignatureAsked = useSelector((state: RootState) =>
    Boolean(selectServiceReportSettings(state)?.Sections?.Signature?.IsVisible),
  );
  const [openSteps, setOpenSteps] = useState([0]);
  // The pads get the setter, since a stroke would otherwise compete with the scrolling of the
  // page.
  const [isScrolling, setScrolling] = useState(true);
  const [isSending, setSending] = useState(false);
  // True while the technician's pad has a signature that could not be written. The store doesn't
  // have it, so it is kept here, where it blocks the step and counts as unsaved input.
  const [lacksTechnician, setLacksTechnician] = useState(false);
  const [lacksCustomer, setLacksCustomer] = useState(false);

  const hasInput = useSelector(isSigned) || lacksTechnician || lacksCustomer;
  // The question is off during sending, because a successful end leaves the screen by itself and
  // must not be held up.
  useUnsavedInput(hasInput && !isSending, undefined, {
    title: 'screens:SmartForm.alerts.warning',
    text: 'screens:SmartForm.alerts.leaveDescription',
    leave: 'screens:SmartForm.leave',
  });
  useReport();
  // Leaving while the report is sent would run the cleanup of useReport and drop the report
  // halfway. The returned function removes the listener as soon as sending ends.
  useEffect(() => {
    if (!isSending) return;
    // Once the status is stored, the order itself closes this screen, by going to its route.
    return navigation.addListener('beforeRemove', event => {
      // Going back arrives as another action, such as GO_BACK or POP, and is stopped.
      if (event.data.action.type !== 'NAVIGATE') event.preventDefault();
    });
  }, [navigation, isSending]);

  // Gives the stepper no promise to wait for. The preview follows the progress through the loading
  // state.
  const generate = () => void signature.generateServiceReport({ reportType });

  async function send() {
    setSending(true);
    try {
      // Only the user's own address is passed here; the added ones are already in the store.
      const emails = user.Email ? [user.Email] : [];
      await signature.submitServiceReport({ emails, reportType, store: async report => callback?.(report) });
    } catch {
      // The user has been told, and can try again.
    } finally {
      // Runs after a failure too, so that the user can leave the screen or send again.
      setSending(false);
    }
  }

  // Selects the translation keys: a daily report uses daily.preview, any other type
  // service.preview.
  const kind = reportType === EReport.DAILY ? 'daily' : 'service';
  const pads: StepperStep[] = [
    {
      headline: t('signatureTechnician'),
      content: (
        <SignaturePadCard
          label={`${t('technicianSignatureStep')} ${getUserName(user)}`}
          signature={report.technicianSignature}
          onSign={signature.setTechnicianSignature}
          onIncomplete={setLacksTechnician}
          setScrollEnabled={setScrolling}
        />
      ),
      isNextDisabled: lacksTechnician,
    },
    {
      headline: t('signatureCustomer'),
      content: (
        <SignaturePadCard
          label={t('signatureCustomer')}
          signature={report.customerSignature}
          onSign={signature.setCustomerSignature}
          onIncomplete={setLacksCustomer}
          setScrollEnabled={setScrolling}
        >
          <TextInput
            label={t('customerSignatureStep')}
            value={report.contact}
            onChangeText={signature.setSignatureContact}
          />
        </SignaturePadCard>
      ),
      isNextDisabled: lacksCustomer,
    },
  ];
  // There are six steps with signatures and four without. As the setting is selected from the
  // store, the number can change while the screen is open.
  const steps: StepperStep[] = [
    {
      headline: t('userSettings.title'),
      content: <SignatureUserSettings />,
      isNextDisabled: !report.organizationId || !report.language,
      handleProceedCallback: generate,
    },
    { headline: t(`${kind}.preview`), content: <ReportPreview around={230} /> },
    ...(isSignatureAsked ? pads : []),
    {
      headline: t(`${kind}.emailDispatchSetupHeadline`),
      content: <EmailDispatchSetup />,
      handleProceedCallback: generate,
    },
    { headline: t(`${kind}.finalPreview`), content: <ReportPreview around={430} /> },
  ];

  return (
    <KeyboardAwareScrollView
      scrollEnabled={isScrolling}
      keyboardShouldPersistTaps="always"
      contentContainerStyle={styles.screen}
    >
      <StepperAccordion
        steps={steps}
        openSteps={openSteps}
        setOpenSteps={setOpenSteps}
        loading={isSending}
        handleBack={navigation.goBack}
        onFinish={send}
      />
    </KeyboardAwareScrollView>
  );
}

/** Starts a report for the selected order, and forgets it when the screen closes. */
function useReport() {
  const isStarted = useRef(false);
  useEffect(() => {
    const { address, signature } = store.dispatch;
    if (!isStarted.current) {
      isStarted.current = true;
      signature.setOpenedAt(Date.now());
      // Read once instead of selected, so that later changes to the order or its contact don't
      // overwrite what the user has corrected.
      const state = store.getState();
      const order = selectOrder(state);
      const { BusinessPartnerContactId, BusinessPartnerId, OrganizationId = '' } = order;
      // Requested at the start because they may arrive late. The contact's address provides the
      // e-mail that the recipients step offers.
      address.getAddress([
        getMainAddressId(state.partners[BusinessPartnerId ?? '']),
        selectContactAddress(state, BusinessPartnerContactId),
      ]);
      signature.setSignatureContact(getFullName(selectContact(state, BusinessPartnerContactId) ?? {}));
      // The app's own language may not be among those offered for reports.
      signature.setLanguage(getLanguages().includes(getLanguage()) ? getLanguage() : DEFAULT_LANGUAGE);
      // An organisation without a record is not preselected. As long as none is set, the first
      // step can't be left.
      if (state.organization[OrganizationId]) signature.setOrganization(OrganizationId);
    }
    return () => void signature.leaveReport();
  }, []);
}

const styles = StyleSheet.create({ screen: { padding: 12, paddingBottom: 60 } });
