/*
 * Picks a part of the store by name and hands its path to `StateEditor`: an empty path for the
 * whole store, or one name for a model. The `key` gives each choice a new editor, so no input
 * carries over.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormInputs } from '~/components/form';
import { store } from '~/core/store';
import { StateEditor } from './StateEditor';

const ROOT = 'root';

/** Shows the whole store, or the state of one model, and changes it. */
export function DevStoreEditor() {
  const [model, setModel] = useState(ROOT);
  // Read once when the editor opens.
  const [names] = useState(() => [ROOT, ...Object.keys(store.getState())]);
  return (
    <View style={styles.screen}>
      <FormInputs.Picker
        label="models"
        allowSearch
        values={names.map(name => ({ key: name, value: name, title: name }))}
        value={model}
        onChange={name => setModel(String(name))}
      />
      <StateEditor key={model} top={model === ROOT ? [] : [model]} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, padding: 15, gap: 15 } });
