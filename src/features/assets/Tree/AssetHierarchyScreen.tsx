/*
 * Shows the selected asset as the root of a tree that unfolds on demand. The screen reads the root
 * by the id in the store and renders one node for it; an open node queries its children and
 * renders a node for each, and so on downwards. Open state lives in the nodes, so a closed branch
 * costs no query.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Icon, Row, Tag, Text } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { useAssetRows } from '~/components/assets/useAssetRows';
import { Skeleton } from '~/components/Skeleton';
import { Spinner } from '~/components/Spinner';
import { generateKey } from '~/core/labels';
import type { RootState } from '~/core/store';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { type AssetListRow, getAssetTitle } from '~/models/assets/assetList';
import { getAssetDisplayId } from '~/models/assets/assets';
import { useNavigation } from '~/routing/useNavigation';

/** The selected asset with everything below it. Each level is read when the user opens it. */
export function AssetHierarchyScreen() {
  const { t } = useTranslation('screens');
  const { goBack } = useNavigation();
  const isTablet = useIsTablet();
  const selectedId = useSelector(({ assets }: RootState) => assets.selectedId);
  const { data, isFetching } = useAssetRows({ ids: [selectedId] }, { isImmediate: true });
  // Undefined while the query runs and also when it finds nothing; in the second case the card
  // stays empty once the fetching ends.
  const [root] = data;
  // The key binds the root node to the selected asset. Another selection mounts a new node, which
  // starts closed, instead of reusing the open state of the former one.
  return (
    <View style={styles.screen}>
      <ScrollView contentContainerStyle={styles.content}>
        <Card dir="column" icon="account-tree" title={t('AssetHierarchy.navHeader')} disableChildrenPadding>
          {root ? (
            <AssetHierarchyNode key={selectedId} {...root} />
          ) : (
            isFetching && <AssetHierarchySkeleton />
          )}
        </Card>
      </ScrollView>
      {!isTablet && <ActionFooter onCancel={goBack} />}
    </View>
  );
}

const AssetHierarchySkeleton = () => (
  <Row aria-hidden style={styles.row}>
    <Skeleton type="rectangle" width={80} height={20} />
    <Skeleton type="rectangle" width={160} height={20} />
  </Row>
);

/** How many assets are listed below another one. */
const MOST = 50;

/**
 * Draws one asset's row and, while open, itself again for each child. New nodes start closed and
 * their query is skipped until they open, so the recursion goes only one level further with each
 * press.
 */
function AssetHierarchyNode(row: AssetListRow) {
  const { t } = useTranslation('screens');
  const { Asset, hasChildren = false } = row;
  // Closing a node unmounts its children and drops their state, so on reopening the next level is
  // closed again.
  const [isOpen, setOpen] = useState(false);
  // One for the asset itself, and one that tells whether there are more.
  const { data, isFetching } = useAssetRows(
    { parentId: Asset.AssetId },
    { skip: !isOpen, usePagination: true, pageSize: MOST + 2, isImmediate: true },
  );
  // The query returns the parent too, and left in, the node would list itself as its own child.
  // With 60 children, 52 rows arrive, 51 remain, 50 are drawn and the hint appears. With exactly
  // 50 children, 51 rows arrive, 50 remain, and there is no hint.
  const children = data.filter(child => child.Asset.AssetId !== Asset.AssetId);
  // A row without children can't be pressed and has no aria-expanded, but keeps the empty icon
  // slot so that its tag lines up with the others. The spinner shows only until the first rows are
  // there.
  return (
    <View>
      <Row
        aria-expanded={hasChildren ? isOpen : undefined}
        onPress={hasChildren ? () => setOpen(!isOpen) : undefined}
        style={styles.row}
      >
        <View style={styles.slot}>
          {hasChildren && <Icon name={isOpen ? 'chevron-down' : 'chevron-right'} color="grey700" />}
        </View>
        <Tag
          type="contained"
          color="grey700"
          background="grey300"
          label={generateKey(getAssetDisplayId(Asset))}
        />
        <Text type="body2" style={styles.title}>
          {getAssetTitle(row)}
        </Text>
      </Row>
      {isOpen && (
        <View style={styles.children}>
          {isFetching && !data.length && <Spinner color="green500" />}
          {children.slice(0, MOST).map(child => (
            <AssetHierarchyNode key={child.Asset.AssetId} {...child} />
          ))}
          {children.length > MOST && (
            <Text type="caption" color="grey700">
              {t('AssetHierarchy.bigData')}
            </Text>
          )}
        </View>
      )}
    </View>
  );
}

/**
 * The children's padding adds up because their containers are nested: the root's children are
 * indented by 20, its grandchildren by 40.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { padding: 10 },
  row: { gap: 8, minHeight: 48, paddingHorizontal: 10 },
  slot: { width: 20, height: 20 },
  title: { flex: 1 },
  children: { paddingLeft: 20 },
});
