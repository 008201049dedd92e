import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import type { ComponentType } from 'react';
import { Provider } from 'react-redux';
import { Alert } from '~/components/overlays/Alert';
import { Modal } from '~/components/overlays/Modal';
import { Toast } from '~/components/overlays/Toast';
import { store } from '~/core/store';
import { CorvaneProvider, createStylesheet, ScrollView, Text, View } from '~/kit';

/** Each file in `sections` shows one family of blocks; its name is the title, and the address to see it alone. */
const sections = Object.entries(
  import.meta.glob<ComponentType>('./sections/*.tsx', { eager: true, import: 'default' }),
).map(([file, Section]) => ({ title: file.slice('./sections/'.length, -'.tsx'.length), Section }));

const Stack = createStackNavigator();

export const Gallery = () => (
  <Provider store={store}>
    <NavigationContainer documentTitle={{ enabled: false }}>
      <CorvaneProvider>
        <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
          <Stack.Screen name="Gallery" component={Page} />
        </Stack.Navigator>
        <Toast />
        <Alert />
        <Modal />
      </CorvaneProvider>
    </NavigationContainer>
  </Provider>
);

function Page() {
  const only = decodeURIComponent(location.hash.slice(1));
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.sections}>
      {sections
        .filter(({ title }) => !only || title === only)
        .map(({ title, Section }) => (
          <View key={title} style={styles.section}>
            <Text typography="h5" role="heading">
              {title}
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
