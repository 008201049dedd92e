import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { cardHeading, Header, Item } from '~/components/cards/MetaCard';
import { createCachedSelector } from '~/core/cachedSelector';
import { dateTime } from '~/core/dateTime';
import { generateKey, getOrderStatus, getPriorityStatus, getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { Chip, createStylesheet, Tag } from '~/kit';
import { selectExtensionFieldList } from '~/models/assets/extensionField';
import { selectOrder } from '~/models/orders/orders';
import { selectCurrentStatus } from '~/models/orders/status';
import { selectCurrentWosa } from '~/models/orders/workOrderSchedulingAssignment';
import { isOn, selectSettings } from '~/models/settings/workOrderSettings';
import { selectPriority } from '~/models/types/priority';
import { useNavigation } from '~/routing/useNavigation';
import {
  ERoute,
  type EWorkOrderDetailsFields,
  type ExtensionFieldIdEnum,
  ExtensionFieldType,
} from '~/schema';

const isShown = (state: RootState, field: EWorkOrderDetailsFields) =>
  isOn(state, `WorkOrderDetails.Fields.${field}.IsVisible`);

/** The fields of the order that its settings show. */
export function OrderFieldsCard() {
  const { t } = useTranslation('screens');
  const { jumpOnStack } = useNavigation();
  const order = useSelector((state: RootState) => selectOrder(state));
  const priority = useSelector((state: RootState) =>
    isShown(state, 'PRIORITY') ? selectPriority(state, order.PriorityId) : undefined,
  );
  const status = useSelector((state: RootState) =>
    isShown(state, 'STATUS') ? selectCurrentStatus(state) : undefined,
  );
  const start = useSelector((state: RootState) =>
    isShown(state, 'PLANNED_START_END_DATE') && !order.IsPoolOrder
      ? selectCurrentWosa(state).StartDate
      : undefined,
  );
  const fields = useSelector(selectFields);

  const edit = () =>
    jumpOnStack(ERoute.EXTENSION_FIELDS, {
      extensionFields: Object.fromEntries(fields.map(({ field, values }) => [field, values])),
      order,
    });
  const id = generateKey(order.ExternalId || order.OrderId);
  return (
    <Card dir="column">
      <Header
        {...cardHeading}
        title={t('OrderDetails.card.header')}
        icon="note-alt"
        button={fields.some(({ isEditable }) => isEditable) ? t('OrderDetails.card.button') : undefined}
        onClickButton={edit}
      />
      {!!id && <Item title={t('OrderDetails.card.id')} value={id} />}
      {!!order.Title && <Item title={t('OrderDetails.card.title')} value={order.Title} />}
      {!!order.OrderTypeId && <Item title={t('OrderDetails.card.type')} value={order.OrderTypeId} />}
      {!!priority?.Color && (
        <Item title={t('Orders.filter.priority')} value={<StateTag state={getPriorityStatus(priority)} />} />
      )}
      {!!status?.Color && (
        <Item title={t('Orders.filter.status')} value={<StateTag state={getOrderStatus(status)} />} />
      )}
      {!!start && dateTime(start).isValid() && (
        <Item title={t('OrderDetails.card.assignment')} value={dateTime(start).toDateTimeFormat()} />
      )}
      {fields.map(({ field, title, values, isChoice }) => (
        <Item
          key={field}
          title={title}
          value={
            isChoice ? (
              <Chip.Group style={styles.chips}>
                {values.map((value, place) => (
                  <Chip key={place.toString()} style={styles.inLine}>
                    {value}
                  </Chip>
                ))}
              </Chip.Group>
            ) : (
              String(values[0] ?? '')
            )
          }
        />
      ))}
    </Card>
  );
}

const StateTag = ({ state }: { state: ReturnType<typeof getOrderStatus> }) => (
  <Tag color={state.color} background={state.background} style={[styles.inLine, styles.state]}>
    {state.label}
  </Tag>
);

/** The extension fields that are shown. Fields without a value have a dash. */
const selectFields = createCachedSelector(
  state => [
    selectExtensionFieldList(state, 'WorkOrder'),
    selectSettings(state, 'ExtensionField'),
    selectOrder(state),
  ],
  (definitions, settings, order) =>
    definitions.flatMap(({ ExtensionFieldId = '', Property, Type, Title }) => {
      const field = Property as ExtensionFieldIdEnum;
      const { IsVisible, IsEditable } = settings?.[ExtensionFieldId] ?? {};
      return IsVisible
        ? {
            field,
            title: getTranslationByDescription(Title),
            values: order[field]?.some(Boolean) ? order[field] : ['-'],
            isChoice: Type !== ExtensionFieldType.TEXT && Type !== ExtensionFieldType.NUMBER,
            isEditable: IsEditable === true,
          }
        : [];
    }),
);

const styles = createStylesheet(() => ({
  chips: { flex: 1 },
  /** Makes tags and chips as high as a line of text. */
  inLine: { marginVertical: -3 },
  state: { flexShrink: 1 },
}));
