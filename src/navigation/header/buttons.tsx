import { DrawerActions, useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Icon } from '~/components';
import { setTestID, testIds } from '~/components/testIds';
import { theme } from '~/components/theme';
import { latestOnly } from '~/core/async';
import { selectNeedsSync } from '~/core/models/appError';
import { type RootState, store } from '~/core/store';
import { ESync } from '~/core/sync';
import { useDevSettings } from '~/features/devSettings/useDevSettings';
import type { IconName } from '~/headless/Glyph';
import { ownColour } from '~/headless/ownColour';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { offerAgain } from '~/models/orders/creation/refusedOrders';
import { selectPendingMessages } from '~/models/people/notificationMessages';
import { allowSignInPage } from '../login/TokenRenewal';
import type { SplitHeaderProps } from '../split/createSplitNavigator';

interface HeaderButtonProps {
  icon: IconName;
  size?: number;
  color?: 'main';
  testID: string;
  /** The name for screen readers. */
  label: string;
  /** What its mark means, for screen readers. */
  description?: string;
  onPress: () => void;
  reach?: number;
  /** Shown on top of the icon. */
  children?: ReactNode;
}

const HeaderButton = ({
  icon,
  size = 30,
  color,
  testID,
  label,
  description,
  onPress,
  reach,
  children,
}: HeaderButtonProps) => (
  <Pressable
    role="button"
    {...setTestID(testID)}
    aria-label={label}
    aria-description={description}
    onPress={onPress}
  >
    <TouchTarget reach={reach} />
    <Icon name={icon} size={size} color={color} />
    {children}
  </Pressable>
);

export function BackButton({ navigation }: Partial<Pick<SplitHeaderProps, 'navigation'>>) {
  const { t } = useTranslation('commons');
  return (
    <HeaderButton
      icon="arrow-left"
      size={31}
      color="main"
      testID={testIds.header.backButton}
      label={t('back')}
      onPress={() => navigation?.canGoBack() && navigation.goBack()}
    />
  );
}

/** Opens the menu. The dot shows that there are unconfirmed messages. */
export function DrawerButton() {
  const { t } = useTranslation('components');
  const navigation = useNavigation();
  const isPending = useSelector((state: RootState) => selectPendingMessages(state).length > 0);
  return (
    <HeaderButton
      icon="menu"
      testID={testIds.header.burgerMenuButton}
      label={t('Drawer.menu')}
      description={
        isPending
          ? `${t('Drawer.notificationMessages')}: ${t('screens:NotificationMessages.pending')}`
          : undefined
      }
      onPress={() => navigation.dispatch(DrawerActions.openDrawer())}
      reach={30}
    >
      {isPending && <View {...ownColour} style={styles.dot} />}
    </HeaderButton>
  );
}

/**
 * Syncs and reloads everything. Has a warning mark if the last sync has failed or the cloud hasn't accepted everything,
 * new orders included.
 */
export function SyncButton() {
  const { t } = useTranslation('screens');
  const needsSync = useSelector(selectNeedsSync);
  const isAtRisk = useSelector(({ app }: RootState) => app.isAtRisk);
  return (
    <HeaderButton
      icon="refresh"
      testID={testIds.header.syncButton}
      label={t(isAtRisk ? 'Sync.atRisk' : needsSync ? 'Sync.incomplete' : 'Sync.sync')}
      onPress={sync}
    >
      {needsSync && <Icon name="warning" size={12} color="amber500" style={styles.warning} />}
    </HeaderButton>
  );
}

const startPress = latestOnly();

/**
 * Whoever presses this wants to have everything sent, so orders that the cloud has refused are offered for correction again.
 * A press during a sync shows the newest orders at once, and then waits for the end of that sync.
 */
async function sync() {
  const { app, appError } = store.dispatch;
  const isLatest = startPress();
  allowSignInPage();
  offerAgain();
  // The sync itself has reported its failure. Everything that it has downloaded is still shown.
  await app.syncApp(true).catch(() => undefined);
  // For a failed reload there is only the warning mark.
  if (isLatest()) await app.syncAppData(ESync.FULL).catch(() => appError.setSyncError(true));
}

/** Ten presses on this invisible spot open the developer settings. */
export function DevSettingsHotspot() {
  const { enableDevSettings } = useDevSettings();
  return (
    <Pressable
      aria-hidden
      tabIndex={-1}
      {...setTestID(testIds.header.devSettings)}
      onPress={enableDevSettings}
      style={styles.hotspot}
    />
  );
}

const styles = StyleSheet.create({
  dot: {
    position: 'absolute',
    top: 0,
    left: 0,
    width: 6,
    height: 6,
    borderRadius: 3,
    backgroundColor: theme.colors.red500,
  },
  warning: { position: 'absolute', top: 0, right: 0 },
  hotspot: { width: 40, height: 40, cursor: 'auto' },
});
