import { StackActions } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { FloatButton } from '~/components';
import { testIds } from '~/components/testIds';
import { canPerformAction } from '~/core/permissions';
import { type RootState, store } from '~/core/store';
import { setSelection } from '~/models/orders/selection';
import { selectWocsByUserOrganization } from '~/models/settings/workOrderCreationSettings';
import { useNavigation } from '~/routing/useNavigation';
import { EPERMISSION_LEVEL, ERoute } from '~/schema';

/** The button to create a request or an order. It offers only what the user is allowed to do. */
export function CreateMenu() {
  const { getParent, navigate } = useNavigation();
  const canCreateTicket = useSelector(
    ({ ticketSettings }: RootState) =>
      canPerformAction('CREATE_TICKET', EPERMISSION_LEVEL.WRITE) && Object.keys(ticketSettings).length > 0,
  );
  const canCreateOrder = useSelector(
    (state: RootState) =>
      canPerformAction('CREATE_WORKORDER', EPERMISSION_LEVEL.WRITE) &&
      Boolean(selectWocsByUserOrganization(state, 'IsCreation')),
  );

  const { clearCacheAttachment } = store.dispatch.attachments;
  /** If the form is already open, it keeps its pictures. */
  const isOpen = (form: ERoute) =>
    getParent()
      ?.getState()
      .routes.some(({ name }) => name === form);

  function createTicket() {
    if (!isOpen(ERoute.TICKET)) {
      getParent()?.dispatch(StackActions.popToTop());
      setSelection();
      store.dispatch.ticket.setSelectedId('');
      clearCacheAttachment('Ticket');
    }
    navigate(ERoute.TICKET, { isLocked: false, creationType: 'IsCreation' });
  }

  function createOrder() {
    if (!isOpen(ERoute.WORK_ORDER_CREATION)) clearCacheAttachment('WorkOrder');
    navigate(ERoute.WORK_ORDER_CREATION);
  }

  return (
    <FloatButton
      icon="pencil"
      testID={testIds.orders.actions.button}
      position={{ right: 10, bottom: 10 }}
      data={[
        canCreateTicket && {
          icon: 'bell',
          label: 'cards:services.create',
          testID: testIds.orders.actions.ticket,
          onPress: createTicket,
        },
        canCreateOrder && {
          icon: 'clipboard-text',
          label: 'commons:workOrderCreate',
          testID: testIds.orders.actions.work,
          onPress: createOrder,
        },
      ]}
    />
  );
}
