/*
 * Renders the sections of the gallery on one scrolling page, within the providers that the app's
 * components need. The page is the first screen of a real navigator, which also knows the camera
 * screens, so a section can open them. The overlays stand once beside the navigator and serve all
 * sections.
 */
import { NavigationContainer } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { Provider } from 'react-redux';
import { Alert } from '~/components/overlays/Alert';
import { Modal } from '~/components/overlays/Modal';
import { Toast } from '~/components/overlays/Toast';
import { store } from '~/core/store';
import { cameraScreens } from '~/features/camera/routes';
import { CorvaneProvider, createStylesheet, ScrollView, Text, View } from '~/kit';
import { createStackNavigator } from '~/navigation/createStackNavigator';

/** Each file in `sections` is one part of the gallery. With `#Cards` in the address only that part is shown. */
const sections = Object.entries(
  import.meta.glob<ComponentType>('./sections/*.tsx', { eager: true, import: 'default' }),
).map(([file, Section]) => ({ name: file.slice('./sections/'.length, -'.tsx'.length), Section }));

/** "TagsAndValues" becomes "Tags and values". */
const toTitle = (name: string) => name.replace(/\B[A-Z]/g, letter => ` ${letter.toLowerCase()}`);

/**
 * Created once outside the component: a new navigator on each render would remount its screens and
 * lose their state.
 */
const Stack = createStackNavigator();

export const Gallery = () => (
  <Provider store={store}>
    <NavigationContainer documentTitle={{ enabled: false }}>
      <CorvaneProvider>
        <Stack.Navigator>
          <Stack.Screen name="Gallery" component={Page} />
          <Stack.Group screenOptions={{ isFloating: true }}>
            {Object.entries(cameraScreens).map(([name, component]) => (
              <Stack.Screen key={name} name={name} component={component} />
            ))}
          </Stack.Group>
        </Stack.Navigator>
        <Toast />
        <Alert />
        <Modal />
      </CorvaneProvider>
    </NavigationContainer>
  </Provider>
);

/**
 * Compares the address with the file name, not with the title shown: `#TagsAndValues` finds the
 * section headed "Tags and values". Without a hash `only` is empty and all sections appear, and
 * with an unknown name none do. The hash is read during rendering, and nothing here listens for
 * its changes.
 */
function Page() {
  const only = location.hash.slice(1);
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.sections}>
      {sections
        .filter(({ name }) => !only || name === only)
        .map(({ name, Section }) => (
          <View key={name} style={styles.section}>
            <Text typography="h5" role="heading">
              {toTitle(name)}
            </Text>
            <Section />
          </View>
        ))}
    </ScrollView>
  );
}

const styles = createStylesheet(({ colors, spacing }) => ({
  page: { flex: 1, backgroundColor: colors.grey100 },
  sections: { gap: spacing.xxxl, padding: spacing.xl },
  section: { gap: spacing.lg },
}));
