/*
 * Lets the user pick one storage location and hands its key to the caller. It only keeps the
 * choice while it is open: hiding the modal and staging the parts are up to the callbacks.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, Row } from '~/components';
import { FormInputs, type PickerItem } from '~/components/form';
import { useTranslation } from '~/i18n';

const { Picker } = FormInputs;

interface Props {
  storageLocations: PickerItem[];
  onSelect: (storageLocation: string) => void;
  onClose: () => void;
}

/** Asks to which storage location the bought parts belong. */
export function StorageLocationPickerModal({ storageLocations, onSelect, onClose }: Props) {
  const { t } = useTranslation();
  // Empty means that nothing is chosen, which keeps the continue button disabled, so `onSelect`
  // gets a location from the list. A single location isn't preselected either; the user has to
  // confirm it.
  const [chosen, setChosen] = useState('');
  return (
    <View style={styles.content}>
      <Picker
        label={t('screens:ExternalCatalog.storageLocation')}
        values={storageLocations}
        value={chosen}
        onChange={value => setChosen(String(value))}
      />
      <Row justify="flex-end" style={styles.buttons}>
        <Button label={t('commons:cancel')} background="grey300" color="black" onPress={onClose} />
        <Button
          label={t('commons:continue')}
          color="white"
          disabled={!chosen}
          onPress={() => onSelect(chosen)}
        />
      </Row>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { gap: 20, paddingVertical: 10 },
  buttons: { gap: 10 },
});
