import { Header } from '@react-navigation/elements';
import { StyleSheet, View } from 'react-native';
import { Row } from '~/components';
import { theme } from '~/components/theme';
import type { SplitHeaderProps } from '../split/createSplitNavigator';
import { BackButton, DevSettingsHotspot, DrawerButton, SyncButton } from './buttons';
import { RunningTimeBanner } from './RunningTimeBanner';

export interface HeaderButtons {
  showBack?: boolean;
  /** Only without a back button. */
  showDrawer?: boolean;
  showSync?: boolean;
}

interface Props extends HeaderButtons {
  title: string;
  /** Of the stack that the back button takes a screen from. */
  navigation?: SplitHeaderProps['navigation'];
}

/** The bar above the screens of a signed-in user. */
export const NavigationHeader = ({ title, navigation, showBack, showDrawer, showSync }: Props) => (
  <View role="banner">
    <Header
      title={title}
      headerTitleAlign="center"
      headerTitleStyle={styles.title}
      headerTintColor={theme.colors.main}
      headerStyle={styles.bar}
      headerShadowVisible={false}
      headerLeftContainerStyle={styles.left}
      headerRightContainerStyle={styles.right}
      headerLeft={() => (showBack ? <BackButton navigation={navigation} /> : showDrawer && <DrawerButton />)}
      headerRight={() => (
        <Row>
          <DevSettingsHotspot />
          {showSync && <SyncButton />}
        </Row>
      )}
    />
    <RunningTimeBanner />
  </View>
);

const styles = StyleSheet.create({
  bar: { backgroundColor: theme.colors.black },
  title: {
    fontFamily: 'Roboto-Bold',
    fontWeight: 'bold',
    fontSize: 20,
    letterSpacing: 0.26,
    textTransform: 'capitalize',
  },
  left: { paddingLeft: 15 },
  right: { paddingRight: 15 },
});
