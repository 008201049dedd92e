import { useSelector } from 'react-redux';
import { createCachedSelector } from '~/core/cachedSelector';
import type { RootState } from '~/core/store';
import { Chip, Tag } from '~/kit';
import {
  getExtensionFieldId,
  getExtensionFieldsPartly,
  isExists,
} from '~/models/assets/extensionFieldValues';
import { selectSettings } from '~/models/settings/workOrderSettings';
import type { RecordOf } from '~/schema';

type Order = RecordOf<'WorkOrder'>;

/** What the customer's own fields say of an order, as far as its settings show them. */
export function ExtensionFieldChips({ order }: { order: Order }) {
  const extensionFields = useSelector((state: RootState) => selectShownFields(state, order));
  return <ExtensionValueChips extensionFields={extensionFields} />;
}

const selectShownFields = createCachedSelector(
  (state, order: Order) => [order, selectSettings(state, 'ExtensionField', order.OrderId)],
  (order, settings) =>
    Object.fromEntries(
      getExtensionFieldsPartly(order)
        .filter(
          ({ ExtensionFieldId }) => settings?.[getExtensionFieldId('WorkOrder', ExtensionFieldId)]?.IsVisible,
        )
        .map(({ ExtensionFieldId }) => [ExtensionFieldId, order[ExtensionFieldId]]),
    ),
);

/** The values of extension fields, of a field with several each for itself. */
export function ExtensionValueChips({ extensionFields }: { extensionFields: Record<string, unknown> }) {
  const values = Object.values(extensionFields).flat(Number.POSITIVE_INFINITY).filter(isExists) as string[];
  if (!values.length) return null;
  return (
    <Chip.Group>
      {values.map((value, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two fields may hold the same value
        <Chip key={index}>{value}</Chip>
      ))}
    </Chip.Group>
  );
}

export const TagChips = ({ tags }: { tags: string[] }) => (
  <Tag.Group>
    {tags.map((tag, place) => (
      <Tag key={place.toString()}>{tag}</Tag>
    ))}
  </Tag.Group>
);
