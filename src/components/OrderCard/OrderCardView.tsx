/*
 * Puts a whole card together from props: a head with tags, title and action menu, then
 * OrderCardBody, and last the pictures of the team. Parts without data are left out. The one thing
 * that this code reads from the store itself is whether the assignment is selected, and it does so
 * in the frame around the content.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { useSelector } from 'react-redux';
import { generateKey, getOrderStatus, getPriorityStatus } from '~/core/labels';
import type { RootState } from '~/core/store';
import { AssessmentType, type RecordOf } from '~/schema';
import { Avatar } from '../Avatar';
import { Card } from '../Card';
import { CoWorkersModal } from '../CoWorkersModal';
import { Icon } from '../Icon';
import { SplitButton } from '../SplitButton';
import { Row } from '../Stack';
import { Tag } from '../Tag';
import { Text } from '../Text';
import { setTestID, testIds } from '../testIds';
import { OrderCardBody, type OrderCardBodyProps } from './OrderCardBody';

/**
 * Takes in the props of the body because the view hands all of its own on to it. The ones picked
 * from Card go to the frame.
 */
export interface OrderCardViewProps
  extends OrderCardBodyProps,
    Pick<ComponentProps<typeof Card>, 'onPress' | 'focused' | 'style'> {
  /** The assignment's id. */
  wosaId?: string;
  /** The number of the first task, and how many more there are. */
  tasks?: string;
  /** Who works on the order together. */
  additionalUsers?: RecordOf<'User'>[];
  status?: RecordOf<'StatusType'>;
  priority?: RecordOf<'Priority'>;
  /**
   * With no options the button is left out.
   */
  actionOptions?: ComponentProps<typeof SplitButton>['options'];
  orderProductAvailabilityStatus?: string;
  /** The dates can't be moved. */
  IsFixed?: boolean;
}

/** The card of an order, wherever that comes from. */
export function OrderCardView(props: OrderCardViewProps) {
  // These defaults hold for the head only. OrderCardBody gets the props untouched and sets its
  // own, so the default index has to be the same in both places, or the test ids within one card
  // would no longer match.
  const { order, wosaId = '', index = 0, tasks, additionalUsers = [], assessmentType } = props;
  const { status, priority, actionOptions = [], orderProductAvailabilityStatus, IsFixed } = props;
  // Returns props to spread onto a part, with the same ending as the ids in the body: -0 for a
  // card without an index.
  const id = (name: keyof typeof testIds.order) => setTestID(`${testIds.order[name]}-${index}`);
  // The tag for the priority needs both an id on the order and a priority with a colour, while the
  // one for the status needs just the colour. An ExternalId is shown in preference to the OrderId.
  // At TASK_LEVEL there is no tasks tag, as the body shows the first task on a line.
  return (
    <Frame wosaId={wosaId} onPress={props.onPress} focused={props.focused} style={props.style}>
      <Row align="flex-start" style={styles.head}>
        <View style={styles.heading}>
          <Row style={styles.tags}>
            <Row style={styles.tags}>
              {IsFixed && <Icon name="lock-clock" color="grey700" size={20} />}
              <Tag {...plain} {...id('orderTypeId')} label={order.OrderTypeId} />
              <Tag {...plain} {...id('orderId')} label={generateKey(order.ExternalId || order.OrderId)} />
              {!!tasks && assessmentType !== AssessmentType.TASK_LEVEL && (
                <Tag {...plain} {...id('tasks')} label={tasks} />
              )}
              {!!orderProductAvailabilityStatus && <Tag {...plain} label={orderProductAvailabilityStatus} />}
            </Row>
            <Row style={styles.tags}>
              {order.IsPoolOrder && <Tag type="contained" background="teal50" color="teal500" label="Pool" />}
              {!!order.PriorityId && !!priority?.Color && (
                <StateTag {...id('priorityId')} look={getPriorityStatus(priority)} />
              )}
              {!!status?.Color && <StateTag {...id('status')} look={getOrderStatus(status)} />}
            </Row>
          </Row>
          <Text type="title" numberOfLines={2} {...id('title')}>
            {order.Title}
          </Text>
        </View>
        {actionOptions.length > 0 && <SplitButton options={actionOptions} />}
      </Row>
      <OrderCardBody {...props} />
      {additionalUsers.length > 0 && (
        <CoWorkersModal wosaId={wosaId} style={styles.team}>
          <View style={styles.touchTarget} />
          {additionalUsers.map(({ Email }) => (
            <Avatar key={Email} email={Email} size={28} style={styles.member} />
          ))}
        </CoWorkersModal>
      )}
    </Frame>
  );
}

/** Marks the selected assignment. When the user presses a card, only this is drawn again, and not what stands on the card. */
function Frame({ wosaId, focused, ...card }: ComponentProps<typeof Card> & { wosaId: string }) {
  // The selector gives a boolean and not the selected id, so a new selection redraws only the
  // frames whose answer changes. A card without an id never counts as selected, even while
  // selectedId is empty too.
  const isSelected = useSelector(
    ({ workOrderSchedulingAssignment: { selectedId } }: RootState) => !!wosaId && selectedId === wosaId,
  );
  // A focused given by the caller wins, even if it is false, since only null and undefined fall
  // through to the selection.
  return <Card {...card} dir="column" focused={focused ?? isSelected} />;
}

/**
 * The look arrives ready from getPriorityStatus or getOrderStatus. Other properties, such as the
 * test id, pass through to the tag.
 */
interface StateTagProps extends Omit<ViewProps, 'children'> {
  look: { label: string; color: string; background: string };
}

const StateTag = ({ look: { label, color, background }, ...id }: StateTagProps) => (
  <Tag {...id} type="contained" label={label} color={color} background={background} />
);

const plain = { type: 'contained', background: 'grey300', color: 'grey700' } as const;

/**
 * The pictures overlap: each is 28 wide and pulled 8 to the left, so three take 28 + 20 + 20 = 68.
 * The padding of 8 on the team makes up for the pull on the first one, which would otherwise stick
 * out on the left.
 */
const styles = StyleSheet.create({
  head: { marginBottom: 10 },
  heading: { flex: 1, gap: 6 },
  tags: { flexWrap: 'wrap', gap: 6, maxWidth: '100%' },
  /** Only as wide as the pictures: a press beside them opens the order. */
  team: { flexDirection: 'row', alignSelf: 'flex-start', marginTop: 10, paddingLeft: 8 },
  /** Not above the pictures, where browsers would also give it the touches of a finger on the dates. */
  touchTarget: { position: 'absolute', top: 0, right: -10, bottom: -10, left: -10 },
  member: { marginLeft: -8 },
});
