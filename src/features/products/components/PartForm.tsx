import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { useUnsavedInput } from '~/components/form';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import type { OrderRow } from '../rules/rows';
import { ProductInfoBlock } from './ProductInfoBlock';

interface PartFormProps {
  row: OrderRow;
  form: { isEdited: boolean; isSaving: boolean; save: (onSaved: () => void) => Promise<void> };
  isLocked: boolean;
  /** The part was found in the list of all parts, which closes together with this form. */
  isCreate: boolean;
  children: ReactNode;
}

/** The screen of a part: what is known of it, and the quantities that the user enters. */
export function PartForm({ row, form, isLocked, isCreate, children }: PartFormProps) {
  const navigation = useNavigation();
  const close = useUnsavedInput(form.isEdited);
  const leave = isCreate ? () => navigation.navigate(ERoute.PRODUCTS_FORM) : navigation.goBack;
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView contentContainerStyle={styles.cards}>
        <ProductInfoBlock row={row} />
        {children}
      </KeyboardAwareScrollView>
      <ActionFooter
        onCancel={leave}
        onSubmit={isLocked ? undefined : () => form.save(() => close(leave))}
        loading={form.isSaving}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { gap: 10, padding: 10 },
});
