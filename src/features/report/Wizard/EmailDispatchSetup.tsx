import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Row, Tag, Text } from '~/components';
import { FormInputs } from '~/components/form';
import { theme } from '~/components/theme';
import { type RootState, store } from '~/core/store';
import { loadPdf } from '~/device/pdf/PdfView';
import { useTranslation } from '~/i18n';
import { selectOrder } from '~/models/orders/orders';
import { selectAddress, selectContactAddress } from '~/models/people/address';

const { TagInput } = FormInputs;

const isEmail = (text: string) => /^.+@.{2,}\..{2,}$/.test(text);

/** The people who get the report: always the user, and others whose addresses can be added. */
export function EmailDispatchSetup() {
  const { t } = useTranslation('screens:Signature');
  const own = useSelector(({ app }: RootState) => app.user.Email);
  const others = useSelector(({ signature }: RootState) => signature.ccEmails);
  const contactEmail = useSelector(
    (state: RootState) =>
      selectAddress(state, selectContactAddress(state, selectOrder(state).BusinessPartnerContactId)).Email,
  );
  const { setCcEmails } = store.dispatch.signature;

  // The address of the order's contact may be loaded late. It is offered only once, since the user may remove it.
  const isOffered = useRef(false);
  useEffect(() => {
    if (!contactEmail || isOffered.current) return;
    isOffered.current = true;
    const { ccEmails } = store.getState().signature;
    if (!ccEmails.includes(contactEmail)) setCcEmails([...ccEmails, contactEmail]);
  }, [contactEmail, setCcEmails]);

  // The next step shows the report, and tells if the library is missing. Loaded earlier, it could hold up a signature.
  useEffect(() => void loadPdf().catch(() => undefined), []);

  return (
    <View style={styles.card}>
      <Row style={styles.line}>
        <Text type="body2">{t('emailDispatchSetupTo')}</Text>
        {!!own && <Tag type="contained" background="grey300" label={own} style={styles.tag} />}
      </Row>
      <TagInput
        label={t('emailDispatchSetupCc')}
        inputMode="email"
        autoCapitalize="none"
        separators={/[,;\s]/}
        isValid={isEmail}
        value={others}
        onChange={setCcEmails}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 20, padding: 16, borderRadius: 6, backgroundColor: theme.colors.white },
  line: { flexWrap: 'wrap', gap: 10 },
  tag: { borderRadius: 10, backgroundColor: theme.colors.grey300 },
});
