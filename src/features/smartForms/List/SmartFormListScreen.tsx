/*
 * Lists the smart forms for a mode and an optional asset, and opens the chosen one beside the
 * list. The forms come from a selector that has already applied search and filters, and the
 * highlighted card follows the id that the form screen puts into the store. In the modes that act
 * as a gate, a footer is added that runs the callback of the route once the forms are passed.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { ActionFooter } from '~/components/ActionFooter';
import { logFailure } from '~/core/log';
import type { RootState } from '~/core/store';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { createStylesheet, Text } from '~/kit';
import { ensureLoaded, type SmartFormEntry, selectIsPassed } from '~/models/smartForms/smartForm';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, SMARTFORM_TYPES } from '~/schema';
import { selectListedForms } from './listed';
import { SmartFormListCard } from './SmartFormListCard';
import { SmartFormListFilterBar } from './SmartFormListFilterBar';

/** The smart forms of an order or an asset, or those to submit before the work can begin or end. */
export function SmartFormListScreen() {
  const { t } = useTranslation('screens');
  const { openBeside } = useNavigation();
  // Without parameters this is the plain list of the order, and its forms open locked. Whoever
  // wants them answered has to pass isLocked as false, as the gates do.
  const {
    mode = SMARTFORM_TYPES.SMARTFORM,
    assetId = '',
    isLocked = true,
  } = useRouteParams(ERoute.SMARTFROM_LIST);
  const isGate = mode !== SMARTFORM_TYPES.SMARTFORM;
  const forms = useSelector((state: RootState) => selectListedForms(state, mode, assetId));
  const selectedId = useSelector((state: RootState) => state.smartForm.selectedId);
  const open = ({ SmartFormDataId: smartFormDataId }: SmartFormEntry) =>
    openBeside(ERoute.SMARTFROM, { move: ERoute.SMARTFROM_LIST, mode, smartFormDataId, isLocked });
  // The key of a row joins the id with the type, so a form that is listed under two types still
  // has two distinct keys.
  return (
    <View style={styles.screen}>
      <SmartFormListFilterBar mode={mode} assetId={assetId} />
      <List
        data={forms}
        keyExtractor={({ SmartFormDataId, Type }) => `${SmartFormDataId} ${Type}`}
        renderItem={({ item }) => (
          <SmartFormListCard
            entry={item}
            focused={item.SmartFormDataId === selectedId}
            onPress={() => open(item)}
          />
        )}
        ListEmptyComponent={
          <Text color="grey600" style={styles.empty}>
            {t('SmartFormList.empty')}
          </Text>
        }
        contentContainerStyle={styles.list}
      />
      {isGate && <GateFooter mode={mode} />}
    </View>
  );
}

/** Goes on once all forms are submitted, whatever the list shows of them. */
function GateFooter({ mode }: { mode: SMARTFORM_TYPES }) {
  const { t } = useTranslation('commons');
  const { goBack, isFocused, navigate } = useNavigation();
  const params = useRouteParams(ERoute.SMARTFROM_LIST);
  const isPassed = useSelector((state: RootState) => selectIsPassed(state, mode));
  const [isBusy, setBusy] = useState(false);
  // Tries once, on mounting, to load forms that are still lacking. A failure is logged and leaves
  // the list on the screen.
  useEffect(() => {
    ensureLoaded().catch(failure => logFailure('Cannot load the smart forms: ', failure));
  }, []);

  /** Closes the form beside the list. One that isn't stored may stay open and ask the user. */
  function isFree() {
    // The target is the list itself. It gets its own parameters again, since the callback is among
    // them. If the form beside it stays open, the list isn't focused afterwards, and neither
    // cancelling nor continuing goes any further.
    navigate(ERoute.SMARTFROM_LIST, params);
    return isFocused();
  }
  async function proceed() {
    if (!isFree()) return;
    // The footer shows that it is loading until the callback has finished, which may take a while
    // as it is awaited. A route without a callback just passes through.
    setBusy(true);
    await params.callback?.();
    setBusy(false);
  }
  return (
    <ActionFooter
      onCancel={() => isFree() && goBack()}
      submitLabel={t('continue')}
      onSubmit={proceed}
      isSubmitDisabled={!isPassed}
      loading={isBusy}
    />
  );
}

const styles = createStylesheet(({ spacing }) => ({
  screen: { flex: 1 },
  list: { gap: spacing.m, padding: spacing.m },
  empty: { padding: spacing.xl, textAlign: 'center' },
}));
