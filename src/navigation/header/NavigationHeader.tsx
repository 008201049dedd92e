import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { Row, Text } from '~/components';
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
    <SafeAreaView
      edges={['top', 'left', 'right']}
      style={[styles.bar, useSelector(selectHasBanner) && styles.low]}
    >
      <Row style={[styles.side, styles.left]}>
        {showBack ? <BackButton navigation={navigation} /> : showDrawer && <DrawerButton />}
      </Row>
      {/* Some titles need two lines on a phone. */}
      <Text
        role="heading"
        aria-level={1}
        color="main"
        align="center"
        numberOfLines={2}
        style={[styles.title, (showBack || showDrawer) && styles.besideButton]}
      >
        {title}
      </Text>
      <Row justify="flex-end" style={[styles.side, styles.right]}>
        <DevSettingsHotspot />
        {showSync && <SyncButton />}
      </Row>
    </SafeAreaView>
    <RunningTimeBanner />
  </View>
);

const HEIGHT = 64;

const styles = StyleSheet.create({
  // Grows with the title when texts are large.
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: HEIGHT,
    backgroundColor: theme.colors.black,
  },
  /** Makes room for the banner, so that nothing below moves when the timer starts or ends. */
  low: { minHeight: HEIGHT - BANNER_HEIGHT },
  title: {
    marginHorizontal: 16,
    fontFamily: 'Roboto-Bold',
    fontWeight: 'bold',
    fontSize: 20,
    lineHeight: 24,
    letterSpacing: 0.26,
    textTransform: 'capitalize',
  },
  /** Keeps a long title clear of the button to its left. */
  besideButton: { marginHorizontal: 32 },
  /** Both have the same width, so that the title is in the middle. */
  side: { flexGrow: 1, flexBasis: 0, minWidth: 16 },
  left: { paddingLeft: 15 },
  right: { paddingRight: 15 },
});
