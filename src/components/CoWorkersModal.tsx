/*
 * Makes its children a button that opens a dialog with the team of an assignment. A press reads
 * the team's emails from the store and creates one `TeamMember` for each. Each row then looks up
 * its own user and compares its email with the assignment's `UserId` to mark the leader.
 */
import type { ReactNode } from 'react';
import { Pressable, ScrollView, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { useSelector } from 'react-redux';
import { type RootState, store } from '~/core/store';
import { getGlobalT, useTranslation } from '~/i18n';
import { selectTeam, selectWosa } from '~/models/orders/workOrderSchedulingAssignment';
import { selectUser } from '~/models/people/users';
import { Modal } from './overlays/Modal';
import { Row } from './Stack';
import { Text } from './Text';
import { UserRow } from './UserRow';

interface CoWorkersModalProps {
  wosaId: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Opens a list of everybody who works on the assignment when its children are pressed. */
export const CoWorkersModal = ({ wosaId, style, children }: CoWorkersModalProps) => (
  <Pressable role="button" onPress={() => showTeam(wosaId)} style={style}>
    {children}
  </Pressable>
);

/**
 * Runs in a press handler, where hooks can't be used, so it reads the store and the translations
 * directly. The list of emails is the one at the time of the press, while the rows subscribe to
 * the store.
 */
const showTeam = (wosaId: string) =>
  Modal.show({
    title: getGlobalT()('commons:coWorkers'),
    icon: 'account-multiple',
    showClose: true,
    children: (
      <ScrollView style={styles.list}>
        {selectTeam(store.getState(), wosaId).map(email => (
          <TeamMember key={email} email={email} wosaId={wosaId} />
        ))}
      </ScrollView>
    ),
  });

/** A person who works on the assignment. The team's leader is marked. */
export function TeamMember({ email, wosaId }: { email: string; wosaId: string }) {
  const { t } = useTranslation();
  const user = useSelector((state: RootState) => selectUser(state, email));
  // Selects a boolean, so a change of the assignment renders the row again only if this answer
  // changes.
  const isLeader = useSelector((state: RootState) => selectWosa(state, wosaId).UserId === email);
  return (
    <Row style={styles.member}>
      <UserRow {...user} Email={email} avatarSize={32} textType="body2" />
      {isLeader && (
        <Text type="body2" color="grey700">
          {t('commons:teamLead')}
        </Text>
      )}
    </Row>
  );
}

/**
 * Rows are at least 40 high, so no more than four fit whole into 180, and a longer team scrolls.
 */
const styles = StyleSheet.create({
  list: { flexGrow: 0, maxHeight: 180 },
  member: { minHeight: 40, gap: 10 },
});
