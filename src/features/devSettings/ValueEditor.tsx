/*
 * Lets the user change or delete one entry of the store in a dialog. The entry is read once when
 * the dialog opens, edited as a local draft and handed to `setEntry` only on acceptance. An object
 * or array gets a tree and a delete button instead of an input.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '~/components';
import { FormInputs } from '~/components/form';
import { AlertDialog } from '~/components/overlays/AlertDialog';
import { numberOf } from '~/core/helpers/numbers';
import type { Path } from '~/device/StateTree';
import { StatePartTree } from './StatePartTree';
import { deleteEntry, isTimeStamp, readState, setEntry } from './stateEdits';

interface ValueEditorProps {
  path: Path;
  title: string;
  onClose: () => void;
}

/** Changes the value at this path of the store. The value keeps its type. */
export function ValueEditor({ path, title, onClose }: ValueEditorProps) {
  // The initialiser runs on the first render only, so `former` stays what it was at opening, even
  // if the store changes meanwhile.
  const [former] = useState(() => readState(path));
  const [value, setValue] = useState(former);
  const isNumber = typeof former === 'number';
  // While somebody types a number, the value is a text.
  const accepted = isNumber && typeof value === 'string' ? numberOf(value) : value;
  // `Number.isNaN` converts nothing, so a text like "abc" is wrong only where the entry was a
  // number.
  const isWrong = Number.isNaN(accepted);

  // `typeof null` is "object" as well. Null is excluded here and goes on to the text input.
  if (typeof former === 'object' && former !== null) {
    const remove = () => {
      deleteEntry(path);
      onClose();
    };
    // A path of one key, such as `['orders']`, names a whole model. `deleteEntry` ignores it, so
    // the button is left out.
    return (
      <AlertDialog isVisible rowTitle="Change value" rowSubtitle={title} onCancel={onClose}>
        <StatePartTree top={path} />
        {path.length > 1 && (
          <Button
            type="text"
            icon="trash-can"
            color="red500"
            label="delete entry"
            textStyle="none"
            onPress={remove}
            style={styles.delete}
          />
        )}
      </AlertDialog>
    );
  }
  const accept = () => {
    // The converted value is compared, so retyping the same number dispatches nothing.
    if (accepted !== former) setEntry(path, accepted);
  };
  return (
    <AlertDialog
      isVisible
      rowTitle="Change value"
      rowSubtitle={title}
      hide={onClose}
      onAccept={isWrong ? undefined : accept}
    >
      <View style={styles.input}>
        {typeof value === 'boolean' ? (
          <FormInputs.Checkbox label={value ? 'enabled' : 'disabled'} value={value} onChange={setValue} />
        ) : isTimeStamp(former) ? (
          <FormInputs.DatePicker aria-label={title} showTime value={Number(value)} onChange={setValue} />
        ) : (
          <FormInputs.TextInput
            aria-label={title}
            inputMode={isNumber ? 'decimal' : 'text'}
            error={isWrong ? { message: 'This is no number.' } : undefined}
            value={value as string | number | null}
            onChange={setValue}
          />
        )}
      </View>
    </AlertDialog>
  );
}

const styles = StyleSheet.create({
  input: { minWidth: 200 },
  delete: { alignSelf: 'flex-start', marginTop: 10 },
});
