import { Header, HeaderTitle } from '@react-navigation/elements';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Row } from '~/components';
import { theme } from '~/components/theme';
import type { SplitHeaderProps } from '../split/createSplitNavigator';
import { BackButton, DevSettingsHotspot, DrawerButton, SyncButton } from './buttons';
import { BANNER_HEIGHT, RunningTimeBanner, selectHasBanner } from './RunningTimeBanner';

export interface HeaderButtons {
  showBack?: boolean;
  /** Only used without `showBack`. */
  showDrawer?: boolean;
  showSync?: boolean;
}

interface Props extends HeaderButtons {
  title: string;
  /** The stack in which the back button goes back. */
  navigation?: SplitHeaderProps['navigation'];
}

/** The header of all screens for signed-in users. */
export const NavigationHeader = ({ title, navigation, showBack, showDrawer, showSync }: Props) => (
  <View role="banner">
    <Header
      title={title}
      // Some titles need two lines on a phone.
      headerTitle={props => <HeaderTitle {...props} numberOfLines={2} />}
      headerTitleAlign="center"
      headerTitleStyle={styles.title}
      headerTintColor={theme.colors.main}
      headerStyle={[styles.bar, useSelector(selectHasBanner) && styles.low]}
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

const HEIGHT = 64;

const styles = StyleSheet.create({
  // Grows with the title when texts are large.
  bar: { height: 'auto', minHeight: HEIGHT, backgroundColor: theme.colors.black },
  /** Makes room for the banner, so that nothing below moves when the timer starts or ends. */
  low: { minHeight: HEIGHT - BANNER_HEIGHT },
  title: {
    fontFamily: 'Roboto-Bold',
    fontWeight: 'bold',
    fontSize: 20,
    lineHeight: 24,
    letterSpacing: 0.26,
    textAlign: 'center',
    textTransform: 'capitalize',
  },
  left: { paddingLeft: 15 },
  right: { paddingRight: 15 },
});
