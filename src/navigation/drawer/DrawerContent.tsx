import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Avatar, Icon, Text } from '~/components';
import { AppVersionLabel } from '~/components/AppVersionLabel';
import { useConfig } from '~/components/config';
import { Alert } from '~/components/overlays/Alert';
import { setTestID, testIds } from '~/components/testIds';
import { theme } from '~/components/theme';
import { GlobalContext } from '~/core/globalContext';
import { selectCurrentUser } from '~/core/models/app';
import { isOnline } from '~/core/network';
import { canPerformAction, selectUserPermissions } from '~/core/permissions';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { TouchTarget } from '~/kit/primitives/TouchTarget';
import { selectPendingMessages } from '~/models/notificationMessages';
import { BundleManager } from '~/platform';
import { EPERMISSION_LEVEL } from '~/schema';
import { CountBadge } from './CountBadge';
import { type Entry, entries } from './entries';
import { LastSyncLabel } from './LastSyncLabel';

interface DrawerContentProps {
  /** The destination that is open. */
  current: string;
  onChoose: (route: string) => void;
  onClose: () => void;
}

/** The menu: who is signed in, where to go, and the way out. */
export function DrawerContent({ current, onChoose, onClose }: DrawerContentProps) {
  const { t } = useTranslation('components:Drawer');
  const { FirstName, LastName, Email, Settings } = useSelector(selectCurrentUser);
  const syncDate = useSelector(({ app }: RootState) => app.syncDate);
  const hasError = useSelector(store.select.appError.selectHasError);
  const pending = useSelector((state: RootState) => selectPendingMessages(state).length);
  const logOut = useLogout();
  // What the user may do is known once the roles are loaded.
  useSelector(selectUserPermissions);

  const isOffered = ({ permission, bundle }: Entry) =>
    (!permission || canPerformAction(permission, EPERMISSION_LEVEL.READ)) &&
    (!bundle || Settings?.MobileApplications?.Bundles?.includes(bundle));

  return (
    <>
      <Pressable role="button" aria-label={t('commons:close')} onPress={onClose} style={styles.close}>
        <TouchTarget reach={20} />
        <Icon name="close" size={30} />
      </Pressable>
      <View style={styles.user}>
        <Avatar email={Email} size={100} />
        <Text type="body2" color="main" style={styles.name}>
          {[FirstName, LastName].filter(Boolean).join(' ')}
        </Text>
        <LastSyncLabel syncDate={syncDate} />
      </View>
      …
    </>
  );
}
