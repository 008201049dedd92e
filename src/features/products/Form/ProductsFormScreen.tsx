/*
 * Shows the sections of parts with a menu to add more and a footer to save. The sections and the
 * screens of single parts stage their entries in the store, so this form holds only whether it is
 * saving. Saving writes the staged parts and then closes the form; leaving it otherwise discards
 * them after a warning. A draft is kept alongside, so that staged parts can be restored in a later
 * session.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FLOAT_ROOM, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { useDraft, useUnsavedInput } from '~/components/form';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
import { useCovered } from '~/device/focus/dialogFocus';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { selectIsStaged } from '../models/orderParts';
import { nameOfDraft, readPartsDraft, restageDraft } from '../models/partsDraft';
import { writeProducts } from '../models/writeProducts';
import { AddMenu } from './AddMenu';
import { ComponentSection } from './ComponentSection';
import { NonStockSection } from './NonStockSection';
import { BatchSection, PlannedSection, UnplannedSection } from './sections';

/**
 * The spare parts of the open order. What the user enters here and in the screens of single parts is staged. It is stored
 * when the user saves this form or changes the order's status.
 */
export function ProductsFormScreen() {
  const { isLocked = false } = useRouteParams(ERoute.PRODUCTS_FORM);
  const { goBack } = useNavigation();
  // The menu and the footer go away while another screen, such as that of a part, is the current
  // one.
  const isEditable = useCurrentRoute(ERoute.PRODUCTS_FORM) && !isLocked;
  const [isSaving, setSaving] = useState(false);
  // Spans the sections and the menu but not the footer, which stays outside what is covered during
  // saving.
  const parts = useRef<View>(null);
  // What is entered now would be left out when the form closes.
  useCovered(parts, isSaving);
  const isStaged = useSelector(selectIsStaged);
  // A locked form gives no warning, even if parts are staged.
  const close = useUnsavedInput(isStaged && !isLocked, undefined, {
    title: 'commons:unsavedChanges.title',
    text: 'commons:unsavedChanges.subtitle',
    leave: 'commons:confirm',
    onLeave: store.dispatch.products.discardStaged,
  });
  const assignmentId = useSelector((state: RootState) => state.workOrderSchedulingAssignment.selectedId);
  // An entry counts as loaded whatever it holds, so an order without confirmations has a draft
  // too.
  const isLoaded = useSelector((state: RootState) => assignmentId in state.productConfirmations.data);
  // Without a name there is no draft: a locked form restores nothing, and an open one waits for
  // the confirmations.
  useDraft(
    isLoaded && !isLocked ? nameOfDraft(assignmentId) : undefined,
    () => readPartsDraft(assignmentId),
    draft => restageDraft(assignmentId, draft),
  );

  async function save() {
    setSaving(true);
    try {
      // The form closes only on a truthy answer. After any other, or a failure, it stays open.
      if (await writeProducts()) close();
    } catch (failure) {
      logFailure('Cannot save spare parts: ', failure);
    } finally {
      // Runs after a failure too, since the parts would otherwise stay covered and the user
      // couldn't try again.
      setSaving(false);
    }
  }

  return (
    <View style={styles.screen}>
      <View ref={parts} style={styles.screen}>
        <KeyboardAwareScrollView contentContainerStyle={styles.list}>
          <PlannedSection isLocked={isLocked} />
          <UnplannedSection isLocked={isLocked} />
          <BatchSection isLocked={isLocked} />
          <NonStockSection isLocked={isLocked} />
          <ComponentSection isLocked={isLocked} />
        </KeyboardAwareScrollView>
        {isEditable && <AddMenu />}
      </View>
      {isEditable && <ActionFooter loading={isSaving} onSubmit={save} onCancel={goBack} />}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { gap: 10, padding: 10, paddingBottom: FLOAT_ROOM },
});
