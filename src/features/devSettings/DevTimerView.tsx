import { StyleSheet, View } from 'react-native';
import { Button } from '~/components';
import { store } from '~/core/store';
import { StateEditor } from './StateEditor';

/** Shows the running timer, and changes or deletes it. A changed timer lasts until it is loaded again. */
export function DevTimerView({ onWipe }: { onWipe: () => void }) {
  function wipe() {
    onWipe();
    // If this fails, the model tells the user, and the time runs on.
    store.dispatch.time.stopTime().catch(() => undefined);
  }
  return (
    <View style={styles.screen}>
      <StateEditor top={['time']} />
      <Button label="WIPE" background="red500" onPress={wipe} style={styles.wipe} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, padding: 15, gap: 15 },
  wipe: { alignSelf: 'center', width: 200 },
});
