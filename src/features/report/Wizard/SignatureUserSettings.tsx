import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FormInputs } from '~/components/form';
import { theme } from '~/components/theme';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { type RootState, store } from '~/core/store';
import { getLanguages, useTranslation } from '~/i18n';
import { selectOrder } from '~/models/orders/orders';

const { Picker } = FormInputs;

/**
 * The organisations that can issue the report: the user's own, and that of the order. If the device has no record of any
 * of them, they are offered by their ids, since an order can't be finished without its report.
 */
const selectIssuers = createCachedSelector(
  state => [state.organization, state.app.user, selectOrder(state).OrganizationId],
  (organizations, { Organizations = [], MainOrganizationId }, ofOrder) => {
    const ids = distinct([...Organizations, MainOrganizationId, ofOrder]);
    const known = ids.filter(id => organizations[id]);
    return (known.length ? known : ids).map(id => ({
      key: id,
      value: id,
      title: organizations[id]?.Name || id,
    }));
  },
);

const languages = () => getLanguages().map(code => ({ key: code, value: code, title: code }));

/** The language and the organisation of the report. */
export function SignatureUserSettings() {
  const { t } = useTranslation('screens:Signature.userSettings');
  const issuers = useSelector(selectIssuers);
  const { language, organizationId } = useSelector(({ signature }: RootState) => signature);
  const { signature } = store.dispatch;
  return (
    <View style={styles.card}>
      <Picker
        label={t('language')}
        values={languages()}
        value={language}
        onChange={value => signature.setLanguage(String(value))}
      />
      <Picker
        label={t('organization')}
        values={issuers}
        value={organizationId}
        onChange={value => signature.setOrganization(String(value))}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 20, padding: 18, borderRadius: 6, backgroundColor: theme.colors.white },
});
