/*
 * Lists the documents of the object that the route names by `container` and `objectId`, or says
 * that there are none. They are selected from the store, so the list follows its changes; the
 * screen itself requests nothing.
 */
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { DocumentRow } from '~/components/cards/DocumentRow';
import type { RootState } from '~/core/store';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { selectDocuments } from '~/models/attachments/documents';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';

/** The documents of an order, a ticket or an asset. */
export function DocumentsScreen() {
  const { t } = useTranslation('commons');
  const { container, objectId } = useRouteParams(ERoute.DOCUMENTS);
  // The documents come keyed by id. The ids serve as list keys, so a row keeps its identity when
  // its document changes.
  const documents = useSelector((state: RootState) => selectDocuments(state, { container, objectId }));
  return (
    <List
      data={Object.entries(documents)}
      keyExtractor={([id]) => id}
      renderItem={({ item: [, document] }) => <DocumentRow container={container} document={document} />}
      ListEmptyComponent={
        <Text align="center" color="grey700">
          {t('noData')}
        </Text>
      }
      contentContainerStyle={styles.list}
    />
  );
}

const styles = StyleSheet.create({ list: { gap: 8, padding: 8 } });
