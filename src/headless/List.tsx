import { type ComponentPropsWithRef, memo } from 'react';
import { FlatList, type ListRenderItem, type ListRenderItemInfo } from 'react-native';

/**
 * A scrolling list for any number of rows. It draws a row again only for another item, or after its screen was drawn
 * again with another `renderItem`. The platform's own list draws all rows again each time that the user scrolls a bit.
 */
export const List = <Item,>({
  renderItem,
  extraData,
  ...rest
}: ComponentPropsWithRef<typeof FlatList<Item>>) => (
  <FlatList
    // Three screens of rows are kept above the shown one, and three below it.
    windowSize={7}
    {...rest}
    renderItem={info => (
      <Cell {...info} renderItem={renderItem as ListRenderItem<unknown>} extraData={extraData} />
    )}
  />
);

interface CellProps extends ListRenderItemInfo<unknown> {
  renderItem: ListRenderItem<unknown>;
  extraData: unknown;
}

const Cell = memo(({ renderItem, extraData: _, ...info }: CellProps) => renderItem(info));
