/*
 * Shows one of four views below a header: a login, a menu, the store editor or the timer view. The
 * view is local state, so a newly mounted screen starts at the login again. The right code leads
 * to the menu, and the menu to the two editors. These get no way to change the view, so they are
 * left by closing the whole screen.
 */
import { useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { Button, Icon, KeyboardAwareScrollView, Text } from '~/components';
import { FormInputs } from '~/components/form';
import { theme } from '~/components/theme';
import { TouchTarget } from '~/headless/TouchTarget';
import { DevStoreEditor } from './DevStoreEditor';
import { DevTimerView } from './DevTimerView';
import { useDevSettings } from './useDevSettings';

/**
 * `as const` keeps the values as literals. As each value equals its key, they fit the type below,
 * which is made from the keys.
 */
const DEV_SETTINGS_ROUTES = { HOME: 'HOME', MENU: 'MENU', STORE: 'STORE', TC: 'TC' } as const;
type DevSettingsRoute = keyof typeof DEV_SETTINGS_ROUTES;

/**
 * Lets developers and support staff look at the state of the app and change it. Ten presses on the header open it. Its
 * texts are always English.
 */
export function DevSettingsScreen() {
  const { closeDevSettings, PASSWORD, MAX_ATTEMTS } = useDevSettings();
  const [route, setRoute] = useState<DevSettingsRoute>(DEV_SETTINGS_ROUTES.HOME);
  const [code, setCode] = useState('');
  // A ref, because the count isn't shown and needs no render. It lasts as long as the screen is
  // mounted.
  const wrongCodes = useRef(0);

  // Runs for the login button and for the submit key of the keyboard alike.
  function submit() {
    if (code === PASSWORD) return setRoute(DEV_SETTINGS_ROUTES.MENU);
    wrongCodes.current++;
    // The comparison is strict: if `MAX_ATTEMTS` were 3, the fourth wrong code would close the
    // screen. Until then the typed code stays in the field.
    if (wrongCodes.current > MAX_ATTEMTS) closeDevSettings();
  }
  return (
    <SafeAreaView role="main" style={styles.screen}>
      <DevSettingsHeader onClose={closeDevSettings} />
      {route === DEV_SETTINGS_ROUTES.HOME && (
        <DevSettingsLogin code={code} setCode={setCode} onSubmit={submit} />
      )}
      {route === DEV_SETTINGS_ROUTES.MENU && <DevSettingsMenu setRoute={setRoute} />}
      {route === DEV_SETTINGS_ROUTES.STORE && <DevStoreEditor />}
      {route === DEV_SETTINGS_ROUTES.TC && <DevTimerView onWipe={closeDevSettings} />}
    </SafeAreaView>
  );
}

/**
 * Stands above every view, the login included, so the screen can be closed without a code.
 */
const DevSettingsHeader = ({ onClose }: { onClose: () => void }) => (
  <View role="banner" style={styles.header}>
    <Pressable role="button" aria-label="Close" onPress={onClose}>
      <TouchTarget />
      <Icon name="close" size={15} color="white" />
    </Pressable>
  </View>
);

/**
 * The code is held by the screen, because `submit` compares it there.
 */
interface DevSettingsLoginProps {
  code: string;
  setCode: (code: string) => void;
  onSubmit: () => void;
}

const DevSettingsLogin = ({ code, setCode, onSubmit }: DevSettingsLoginProps) => (
  <View style={styles.login}>
    <Text role="heading">Settings</Text>
    <View style={styles.code}>
      <FormInputs.TextInput
        aria-label="Access code"
        secureTextEntry
        autoComplete="off"
        value={code}
        onChange={setCode}
        onSubmitEditing={onSubmit}
      />
    </View>
    <Button label="login" textStyle="none" onPress={onSubmit} />
  </View>
);

/**
 * Only changes the route. The screen then shows the chosen view in place of this menu.
 */
const DevSettingsMenu = ({ setRoute }: { setRoute: (route: DevSettingsRoute) => void }) => (
  <KeyboardAwareScrollView contentContainerStyle={styles.menu}>
    <Button label="STORE" onPress={() => setRoute(DEV_SETTINGS_ROUTES.STORE)} />
    <Button label="AUTO_TC" onPress={() => setRoute(DEV_SETTINGS_ROUTES.TC)} />
  </KeyboardAwareScrollView>
);

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: theme.colors.white },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 40,
    paddingHorizontal: 15,
    backgroundColor: theme.colors.black,
  },
  login: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 15 },
  code: { width: 250 },
  menu: { padding: 15, gap: 15 },
});
