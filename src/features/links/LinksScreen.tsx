/*
 * Lists the links related to the selected order and follows one when it is pressed. Opening the
 * screen asks the store to get the links, and the selector brings them in once they are there.
 */
import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Icon, Row, Text } from '~/components';
import { followLink } from '~/core/followLink';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectLinksFromRelations } from '~/models/attachments/links';
import { LinkTypes } from '~/schema';

/** The web pages that belong to the order. */
export function LinksScreen() {
  const { t } = useTranslation('screens:Links');
  // The selected order is read from the state on each run, so the list follows a change of the
  // selection.
  const links = useSelector((state: RootState) =>
    selectLinksFromRelations(state, state.orders.selectedId, LinkTypes.LINK),
  );
  // Runs once after the first render. An effect may return only a cleanup function, so void drops
  // the result of the dispatch.
  useEffect(() => void store.dispatch.links.getLinks(), []);
  return (
    <ScrollView contentContainerStyle={styles.screen}>
      <Card title={t('external')} dir="column">
        {links.map(({ LinkId, Title, Url = '' }) => (
          <Row key={LinkId} role="link" onPress={() => followLink(Url)} style={styles.link}>
            <Icon name="language" color="grey700" />
            <View style={styles.texts}>
              {!!Title && (
                <Text type="body2" numberOfLines={1}>
                  {Title}
                </Text>
              )}
              <Text type="body2" color="grey700" numberOfLines={1}>
                {Url}
              </Text>
            </View>
            <Icon name="launch" color="grey700" />
          </Row>
        ))}
      </Card>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  screen: { padding: 12 },
  link: { gap: 12, minHeight: 56, paddingVertical: 8 },
  texts: { flex: 1 },
});
