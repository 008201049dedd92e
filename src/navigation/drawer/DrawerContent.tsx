/*
 * Fills the menu from the store and the list of entries, and passes the user's choice on. An entry
 * with a route goes to the parent through `onChoose`, while one with only a bundle asks the host
 * to open that app. The entries depend on the user's permissions and bundles, and are left out
 * altogether while there is an app error. The close button, the user and the logout don't depend
 * on that error, so the user can still leave.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Avatar, Icon, Text } from '~/components';
import { AppVersionLabel } from '~/components/AppVersionLabel';
import { setTestID, testIds } from '~/components/testIds';
import { theme } from '~/components/theme';
import { selectCurrentUser } from '~/core/models/app';
import { canPerformAction, selectUserPermissions } from '~/core/permissions';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { selectPendingMessages } from '~/models/people/notificationMessages';
import { getUserName } from '~/models/people/users';
import { BundleManager } from '~/platform';
import { EPERMISSION_LEVEL, ERoute } from '~/schema';
import { CountBadge } from './CountBadge';
import { type Entry, entries } from './entries';
import { LastSyncLabel } from './LastSyncLabel';
import { logOut } from './logOut';

interface DrawerContentProps {
  /** The route of the open destination. */
  current: string;
  /**
   * Gets the route of the chosen entry. The parent has to close the menu.
   */
  onChoose: (route: string) => void;
  onClose: () => void;
}

/** The menu: the user, the destinations and the logout. */
export function DrawerContent({ current, onChoose, onClose }: DrawerContentProps) {
  const { t } = useTranslation('components:Drawer');
  const user = useSelector(selectCurrentUser);
  // Can be the email address. The comparison below then turns off the capital letters that a name
  // gets.
  const name = getUserName(user);
  // Undefined until the app is synced, which leaves out the label instead of showing a date that
  // doesn't count.
  const syncDate = useSelector(({ app }: RootState) => (app.isSynced ? app.syncDate : undefined));
  const hasError = useSelector(store.select.appError.selectHasError);
  const pending = useSelector((state: RootState) => selectPendingMessages(state).length);
  // Renders the menu again when the roles are loaded.
  useSelector(selectUserPermissions);

  // An entry must pass each condition that it sets. The orders set none and are always offered,
  // the inventory needs read access, and the meter reading needs its bundle in the user's
  // settings. Where those settings are missing, the optional chain gives undefined and the entry
  // is hidden.
  const isOffered = ({ permission, bundle }: Entry) =>
    (!permission || canPerformAction(permission, EPERMISSION_LEVEL.READ)) &&
    (!bundle || user.Settings?.MobileApplications?.Bundles?.includes(bundle));
  // A route goes before a bundle. The host's call is asynchronous, so its failure is caught here
  // and shown.
  const open = ({ route, bundle }: Entry) => {
    if (route) onChoose(route);
    else if (bundle) BundleManager.callBundle(bundle).catch(showFailure);
  };
  return (
    <>
      <Pressable role="button" aria-label={t('commons:close')} onPress={onClose} style={styles.close}>
        <TouchTarget reach={20} />
        <Icon name="close" size={30} />
      </Pressable>
      <View style={styles.user}>
        <Avatar email={user.Email} size={100} />
        <Text type="body2" color="main" style={[styles.name, name === user.Email && styles.address]}>
          {name}
        </Text>
        {!!syncDate && <LastSyncLabel syncDate={syncDate} />}
      </View>
      {!hasError &&
        entries.filter(isOffered).map(entry => {
          // An entry without a route is never current, because `current` is always a string.
          const isCurrent = entry.route === current;
          // The badge takes the place of the icon, which returns when nothing is pending.
          const isBadge = entry.route === ERoute.NOTIFICATION_MESSAGES_LIST && pending > 0;
          return (
            <MenuItem
              key={entry.title}
              testID={entry.testID}
              title={t(entry.title)}
              icon={
                isBadge ? (
                  <CountBadge count={pending} />
                ) : (
                  <Icon name={entry.icon} color={isCurrent ? 'main' : 'grey500'} />
                )
              }
              isCurrent={isCurrent}
              onPress={() => open(entry)}
            />
          );
        })}
      <View style={styles.line} />
      <MenuItem
        testID={testIds.drawer.logout}
        title={t('logout')}
        icon={<Icon name="logout" color="grey700" />}
        onPress={() => {
          // Otherwise the menu would cover the busy mark.
          onClose();
          // Not awaited, since it asks its question and catches a failing `logoutUser` itself.
          logOut();
        }}
      />
      <AppVersionLabel style={styles.version} />
    </>
  );
}

interface MenuItemProps {
  testID: string;
  title: string;
  icon: ReactNode;
  isCurrent?: boolean;
  onPress: () => void;
}

/**
 * Marks the open destination by text style and colour, and by `aria-current` for screen readers.
 * Undefined leaves that attribute out for the others.
 */
const MenuItem = ({ testID, title, icon, isCurrent = false, onPress }: MenuItemProps) => (
  <Pressable
    role="button"
    aria-current={isCurrent ? 'page' : undefined}
    {...setTestID(testID)}
    onPress={onPress}
    style={styles.item}
  >
    <View style={styles.icon}>{icon}</View>
    <Text type={isCurrent ? 'body1' : 'body2'} color={isCurrent ? 'main' : 'grey500'} style={styles.title}>
      {title}
    </Text>
  </Pressable>
);

/**
 * The icon's column is 22 wide like `CountBadge`, so the titles stay in line when a badge replaces
 * an icon. The automatic margin pushes the version to the bottom of the panel, whose content is at
 * least as high as the panel.
 */
const styles = StyleSheet.create({
  close: { alignSelf: 'flex-end' },
  user: { gap: 5, marginTop: 10, marginBottom: 20 },
  name: { marginTop: 10, textTransform: 'capitalize' },
  address: { textTransform: 'none' },
  item: { flexDirection: 'row', alignItems: 'center', minHeight: 48, gap: 15 },
  icon: { width: 22, alignItems: 'center' },
  title: { flex: 1 },
  line: { height: 1, marginVertical: 10, backgroundColor: theme.colors.primary },
  version: { marginTop: 'auto', paddingTop: 20 },
});
