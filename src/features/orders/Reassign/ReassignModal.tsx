/*
 * Lets the user search for a colleague of the organization and sends the handover to the cloud.
 * The chosen `colleague` decides which input is shown: the search while there is none, a tag with
 * the name afterwards. On confirmation the request goes through `save`, and a full sync follows
 * only if that succeeds. Without a connection a dialog covers the form, and cancelling it goes
 * back.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ActionFooter } from '~/components/ActionFooter';
import { FormInputs, useSaving } from '~/components/form';
import { AlertDialog } from '~/components/overlays/AlertDialog';
import { CustomPortalPosition } from '~/components/overlays/placePortal';
import { UserRow } from '~/components/UserRow';
import { Integration } from '~/core/integration';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { ESync } from '~/core/sync';
import { useTranslation } from '~/i18n';
import { syncWork } from '~/models/orders/syncWork';
import { getUserName, selectUsers } from '~/models/people/users';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, IntegrationName, type RecordOf, UserSelectionTypes } from '~/schema';

/** Reassigns an assignment to a colleague. This needs a connection, since the cloud does it. */
export function ReassignModal() {
  const { t } = useTranslation();
  const { goBack } = useNavigation();
  const save = useSaving(false);
  const { wosaId } = useRouteParams(ERoute.REASSIGN_MODAL);
  const [search, setSearch] = useState('');
  const [colleague, setColleague] = useState<RecordOf<'User'>>();
  const [isSending, setSending] = useState(false);
  // Compared with `false` strictly, so the dialog doesn't appear while the state of the connection
  // is still undefined.
  const isOffline = useSelector(({ app }: RootState) => app.hasInternet === false);
  const colleagues = useSelector((state: RootState) =>
    selectUsers(state, '', search, UserSelectionTypes.ORGANIZATION),
  );
  const label = t('screens:WorkOrderReassignment.search.label');

  // Given to the tag as `onChangeText` and ignores the text it gets. Emptying both states brings
  // back the search input with nothing typed in it.
  const clear = () => {
    setSearch('');
    setColleague(undefined);
  };

  // The button is disabled without an `Email`, so `newUser` is set whenever this runs from there.
  async function reassign() {
    const { MainOrganizationId: mainOrganizationId } = store.getState().app.user;
    setSending(true);
    const handover = { newUser: colleague?.Email, wosaId, mainOrganizationId };
    // Some clouds answer `false` although they have reassigned the order.
    const answer = Integration.call(IntegrationName.REASSIGN_WORK_ORDER, handover, true);
    // This branch only shows the error. `save` gets the original promise and so still learns of
    // the failure.
    answer.catch(showFailure);
    // After a success `isSending` stays true, which keeps the button loading during the sync. Only
    // a failed attempt releases it for another try.
    if (await save(answer)) await syncWork(ESync.FULL);
    else setSending(false);
  }

  return (
    <>
      <View style={styles.form}>
        {colleague ? (
          <FormInputs.TagInput
            label={label}
            editable={false}
            value={getUserName(colleague)}
            onChangeText={clear}
          />
        ) : (
          <FormInputs.Search
            label={label}
            placeholder={t('screens:WorkOrderReassignment.search.placeholder')}
            type="outlined"
            position={CustomPortalPosition.TOP_FULL}
            value={search}
            onChangeText={setSearch}
            suggestions={colleagues}
            suggestionItem={UserRow}
            keyExtractor={({ Email = '' }) => Email}
            onSuggestionSelect={setColleague}
          />
        )}
      </View>
      <ActionFooter
        isModal
        submitLabel={t('commons:confirm')}
        isSubmitDisabled={!colleague?.Email}
        loading={isSending}
        onSubmit={reassign}
        onCancel={goBack}
      />
      <AlertDialog
        isVisible={isOffline}
        icon="wifi-off"
        title="commons:noInternetAlert.title"
        subtitle="commons:noInternetAlert.subtitle"
        onCancel={goBack}
      />
    </>
  );
}

const styles = StyleSheet.create({ form: { paddingVertical: 15, paddingHorizontal: 20 } });
