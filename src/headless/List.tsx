import { type ComponentPropsWithRef, type ComponentType, memo, type ReactNode } from 'react';
import { FlatList, type ListRenderItem, type ListRenderItemInfo } from 'react-native';
import { limitWaitForIdleTime } from '~/device/idleTime';

interface BoundaryProps {
  /** Names the row and its record in the error log. */
  getName: () => string;
  children: ReactNode;
}

let RowBoundary: ComponentType<BoundaryProps> = ({ children }) => children;

/** Registers the component around each row of a list. If the row can't be drawn, it shows an error there. */
export const registerRowBoundary = (Boundary: ComponentType<BoundaryProps>) => {
  RowBoundary = Boundary;
};

limitWaitForIdleTime();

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
      <Cell
        {...info}
        renderItem={renderItem as ListRenderItem<unknown>}
        extraData={extraData}
        name={rest.keyExtractor?.(info.item, info.index)}
      />
    )}
  />
);

interface CellProps extends ListRenderItemInfo<unknown> {
  renderItem: ListRenderItem<unknown>;
  extraData: unknown;
  name?: string;
}

const Cell = memo(({ name, extraData: _, ...row }: CellProps) => (
  <RowBoundary getName={() => `the row ${name ?? row.index}`}>
    <Row {...row} />
  </RowBoundary>
));

const Row = ({ renderItem, ...info }: Omit<CellProps, 'extraData'>) => renderItem(info);
