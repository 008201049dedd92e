/*
 * Derives from the store what an order card displays and whether its assignment may be given away.
 * Both answers start from an assignment id and reach the order through the assignment's `OrderId`.
 * The card's content is made in two steps: one function gathers the inputs from the state, and the
 * other combines them and blanks what the order's settings hide or a brief card leaves out.
 */
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { getAddress } from '~/core/helpers/maps';
import { generateKey } from '~/core/labels';
import type { RootState } from '~/core/store';
import { selectAssetTitle } from '~/models/assets/assets';
import { selectIsCurrentWorkingTime } from '~/models/orders/inWork/time';
import { findOrder } from '~/models/orders/orders';
import { selectStatus } from '~/models/orders/status';
import { selectWosaOrderTasks } from '~/models/orders/tasks';
import { selectTeam, selectWosa, selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { selectAddress } from '~/models/people/address';
import { getBusinessesPartnerName, selectPartner } from '~/models/people/partners';
import { selectAssessmentType } from '~/models/settings/globalSettings';
import { findOrderSettings } from '~/models/settings/workOrderSettings';
import { selectPriority } from '~/models/types/priority';
import type { EWorkOrderDetailsFields, MobileStatuses, RecordOf } from '~/schema';
import type { OrderCardViewProps } from './OrderCardView';

/** What the card shows of its order. All else comes from the screen around it. */
type Content = Omit<
  OrderCardViewProps,
  'wosaId' | 'index' | 'actionOptions' | 'FooterComponent' | 'onPress' | 'focused' | 'style'
>;

/**
 * Gives `emptyRecord` if the assignment has no `OrderId` or the store has no such order, so
 * callers can read its fields without a null check. It is one shared constant, so a missing order
 * is the same reference at each call and doesn't look like a changed input.
 */
const selectOrderOf = (state: RootState, assignmentId: string): RecordOf<'WorkOrder'> =>
  findOrder(state.orders.byId, selectWosa(state, assignmentId).OrderId ?? '') ?? emptyRecord;

/** What the card of an assignment shows, as far as the settings of the order let it. */
export const selectCardContent = createCachedSelector(
  (state, assignmentId: string, isBrief: boolean) => {
    // Read before the list is built, because the settings, the priority, both asset titles, the
    // partner and the address are looked up through this order.
    const order = selectOrderOf(state, assignmentId);
    return [
      order,
      selectWosa(state, assignmentId),
      findOrderSettings(state.workOrderSettings, order)?.WorkOrderDetails?.Fields,
      isBrief,
      selectAssessmentType(state),
      selectStatus(state, assignmentId),
      selectPriority(state, order.PriorityId),
      selectWosaOrderTasks(state, assignmentId),
      selectAssetTitle(state, order.AssetId),
      selectAssetTitle(state, order.AssetLocationId),
      selectPartner(state, order.BusinessPartnerId),
      selectAddress(state, order.AddressId),
      selectTeam(state, assignmentId),
      state.users.users,
    ];
  },
  (order, assignment, fields, isBrief, assessmentType, status, priority, workOrderTasks, ...more) => {
    // The last six inputs arrive by position. Whoever adds, removes or moves an entry in the array
    // above must change the parameters or this line in the same way.
    const [assetTitle, locationTitle, partner, address, team, users] = more;
    // A field counts as hidden unless the settings hold an entry with its `Key` and `IsVisible`
    // set. Without any settings, all fields asked for here are hidden.
    const isVisible = (field: EWorkOrderDetailsFields) =>
      fields?.some(({ Key, IsVisible }) => Key === field && IsVisible) ?? false;
    // For what a brief card shows too: status, priority and product availability. `undefined`
    // means that the field is not to be shown.
    const ifVisible = <Value>(field: EWorkOrderDetailsFields, value: Value) =>
      isVisible(field) ? value : undefined;
    // For what only the full card shows. The value is worked out before the call, so `getAddress`
    // runs even if the address is then dropped, and has to cope with any input.
    const ifWanted = <Value>(field: EWorkOrderDetailsFields, value: Value) =>
      isBrief ? undefined : ifVisible(field, value);
    // `satisfies` with `Required` demands a key for each field of `Content`, even if its value is
    // undefined. A new prop of the card view therefore has to be filled here or excluded from
    // `Content`. Team members whose email is not among the users are dropped: two emails with one
    // known user give one additional user.
    return {
      order,
      StartDate: assignment.StartDate,
      EndDate: assignment.EndDate,
      Tags: assignment.Tags,
      IsFixed: assignment.IsFixed,
      assessmentType,
      workOrderTasks,
      tasks: toTaskLabel(workOrderTasks.map(({ TaskCounter }) => TaskCounter)),
      additionalUsers: team.flatMap(email => users[email] ?? []),
      status: ifVisible('STATUS', status),
      priority: ifVisible('PRIORITY', priority),
      orderProductAvailabilityStatus: ifVisible('PRODUCT_AVAILABILITY', order.ProductAvailabilityStatus),
      assetText: ifWanted('ASSET_TEXT', { Title: assetTitle }),
      assetLocationText: ifWanted('ASSET_LOCATION', { Title: locationTitle }),
      partnerText: ifWanted('PARTNER', getBusinessesPartnerName(partner)),
      addressText: ifWanted('ADDRESS', getAddress(address)),
      isPreferredDateVisible: ifWanted('PREFFERED_START_END_DATE', true),
      isPlannedDateVisible: ifWanted('PLANNED_START_END_DATE', true),
    } satisfies { [Field in keyof Required<Content>]: Content[Field] };
  },
);

/** The first task's number, and how many more there are: "10 +2" */
export const toTaskLabel = ([first, ...others]: (string | undefined)[]) =>
  [generateKey(first), others.length && `+${others.length}`].filter(Boolean).join(' ');

/**
 * With one of these statuses an assignment can't be given away, and a rejected one counts as well.
 * `selectCanGiveAway` also refuses pool orders and the assignment in `state.time.wosaId`. Its
 * working time check takes no assignment id, so a current working time blocks all assignments at
 * once.
 */
const begun: readonly MobileStatuses[] = ['IN_PROGRESS', 'PARTLY_FINISHED', 'FINISHED', 'REJECTED'];

/** Whether the user can give the assignment away: as its leader, and before its work begins. */
export const selectCanGiveAway = (state: RootState, assignmentId: string): boolean =>
  selectWosaLeader(state, assignmentId) &&
  !selectOrderOf(state, assignmentId).IsPoolOrder &&
  !begun.includes(selectStatus(state, assignmentId).status) &&
  state.time.wosaId !== assignmentId &&
  !selectIsCurrentWorkingTime(state);
