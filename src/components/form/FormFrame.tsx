import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { ActionFooter } from '../ActionFooter';
import { Button } from '../Button';
import { Card } from '../Card';
import { KeyboardAwareScrollView } from '../KeyboardScrollView';

interface FormFrameProps {
  /** The heading of the fields on a page. A dialog has one of its own. */
  title?: string;
  icon?: IconName;
  isModal?: boolean;
  isSaving: boolean;
  isSaveDisabled?: boolean;
  /** Without this the data can only be read. */
  save?: () => void;
  /** With this the user can delete the record. */
  remove?: () => void;
  children: ReactNode;
}

/** The screen of a form whose fields stand on one card: a page, or on tablets often a dialog. */
export function FormFrame({
  title,
  icon,
  isModal = false,
  isSaving,
  isSaveDisabled,
  save,
  remove,
  children,
}: FormFrameProps) {
  const { t } = useTranslation('commons');
  const { goBack } = useNavigation();
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView contentContainerStyle={styles.page}>
        <Card dir="column" {...(!isModal && { title, icon })}>
          <View style={styles.fields}>{children}</View>
          {!isModal && remove && (
            <Button
              type="text"
              icon="trash-can"
              color="red500"
              label={t('delete')}
              onPress={remove}
              style={styles.remove}
            />
          )}
        </Card>
      </KeyboardAwareScrollView>
      <ActionFooter
        isModal={isModal}
        cancelIcon="close"
        submitIcon="check"
        isSubmitDisabled={isSaveDisabled}
        loading={isSaving}
        onCancel={goBack}
        onSubmit={save}
        onDelete={isModal ? remove : undefined}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  page: { padding: 10 },
  fields: { gap: 20, paddingVertical: 8 },
  remove: { alignSelf: 'flex-start', marginTop: 8 },
});
