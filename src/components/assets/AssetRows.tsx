import type { ReactElement } from 'react';
import { type FlatListProps, Image, StyleSheet, View } from 'react-native';
import { images } from '~/assets/images';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { Skeleton } from '../Skeleton';
import { Text } from '../Text';
import { theme } from '../theme';

interface Props<Row> extends FlatListProps<Row> {
  isFetching: boolean;
  /** Loads further rows when the user has scrolled to the last one. */
  nextPage: () => void;
  /** Shown if there are no rows. */
  empty?: ReactElement | null;
}

/** A list of assets, with placeholders for the first ones while they are being read. */
export const AssetRows = <Row,>({ isFetching, nextPage, empty, style, ...rest }: Props<Row>) => (
  <List
    windowSize={11}
    removeClippedSubviews
    ItemSeparatorComponent={Line}
    ListEmptyComponent={isFetching ? Placeholders : empty}
    onEndReached={nextPage}
    keyboardShouldPersistTaps="handled"
    {...rest}
    style={[styles.list, style]}
  />
);

export const Line = () => <View style={styles.line} />;

const Placeholders = () =>
  Array.from({ length: 5 }, (_, index) => (
    <View key={index.toString()}>
      {index > 0 && <Line />}
      <AssetListSkeleton />
    </View>
  ));

/** The placeholder for a row. */
export const AssetListSkeleton = () => (
  <View aria-hidden style={styles.placeholder}>
    <Skeleton type="rectangle" height={20} rows={2} fill />
  </View>
);

/** Shown if no asset matches the search and the filters. */
export function AssetListEmptyState() {
  const { t } = useTranslation('screens');
  return (
    <View style={styles.empty}>
      <View aria-hidden style={styles.pictures}>
        <Image source={images.cloud} resizeMode="contain" style={styles.cloud} />
        <Image source={images.search} resizeMode="contain" style={styles.search} />
      </View>
      <Text type="h6" align="center">
        {t('AssetList.empty.label')}
      </Text>
      <Text align="center">{t('AssetList.empty.sublabel')}</Text>
    </View>
  );
}

/** Asks the user to search for an asset. */
export function AssetStartSearchState() {
  const { t } = useTranslation('screens');
  return (
    <View style={styles.empty}>
      <Image aria-hidden source={images.noteIllustration} resizeMode="contain" style={styles.note} />
      <Text type="h6" align="center">
        {t('Asset.startSearch')}
      </Text>
      <Text color="grey700" align="center">
        {t('Asset.startSearchDescription')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  line: { height: 1, backgroundColor: theme.colors.grey300 },
  placeholder: { justifyContent: 'center', gap: 6, height: 64, backgroundColor: theme.colors.white },
  empty: { alignItems: 'center', gap: 10, padding: 30 },
  pictures: { width: '100%', maxWidth: 320 },
  cloud: { width: '100%', height: 180 },
  search: { position: 'absolute', right: 30, bottom: 0, width: 80, height: 80 },
  note: { width: 144, height: 144 },
});
