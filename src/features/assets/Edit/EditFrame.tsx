import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import type { IconName } from '~/headless/Glyph';
import { useNavigation } from '~/routing/useNavigation';

interface EditFrameProps {
  title: string;
  icon: IconName;
  /** In a dialog, whose frame has the title. */
  isModal?: boolean;
  isSaving: boolean;
  /** Without this the data can only be read. */
  save?: () => void;
  children: ReactNode;
}

/** The frame of the forms for an asset's data. */
export function EditFrame({ title, icon, isModal = false, isSaving, save, children }: EditFrameProps) {
  const { goBack } = useNavigation();
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView contentContainerStyle={styles.card}>
        <Card dir="column" {...(!isModal && { title, icon })}>
          <View style={styles.fields}>{children}</View>
        </Card>
      </KeyboardAwareScrollView>
      <ActionFooter
        isModal={isModal}
        cancelIcon="close"
        submitIcon="check"
        loading={isSaving}
        onCancel={goBack}
        onSubmit={save}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  card: { padding: 10 },
  fields: { gap: 20, paddingVertical: 8 },
});
