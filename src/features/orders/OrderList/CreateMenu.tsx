/*
 * Builds the floating menu whose entries depend on permissions and settings held in the store.
 * Pressing an entry first looks through the parent navigator's routes for a form of that kind. One
 * that holds a new entry is navigated to directly; otherwise `replace` waits for `whenFree`,
 * closes what is beside the list, clears the selection and only then opens the form.
 */
import { useSelector } from 'react-redux';
import { FloatButton } from '~/components';
import { testIds } from '~/components/testIds';
import { canPerformAction } from '~/core/permissions';
import { type RootState, store } from '~/core/store';
import { closeBeside } from '~/models/orders/openOrderBeside';
import { setSelection } from '~/models/orders/selection';
import { selectWocsByUserOrganization } from '~/models/settings/workOrderCreationSettings';
import type { ParamsOf } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { EPERMISSION_LEVEL, ERoute } from '~/schema';

/** The button to create a request or an order. It offers only what the user is allowed to do. */
export function CreateMenu() {
  const navigation = useNavigation();
  const { getParent, navigate } = navigation;
  // Writing permission is not enough: with empty `ticketSettings` the entry is left out too.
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
  const findOpen = (form: ERoute) =>
    getParent()
      ?.getState()
      .routes.find(({ name }) => name === form);

  /** Opens a form in place of what is beside the list. */
  const replace = (openForm: () => void) =>
    navigation.whenFree(() => {
      // A falsy answer ends the attempt before anything has changed, so the selection stays and no
      // form opens.
      if (!closeBeside(navigation)) return;
      setSelection();
      openForm();
    });

  /** A form for a new request or order that is already open keeps its input. */
  function createTicket() {
    const open = findOpen(ERoute.TICKET);
    // An open form with an `id` belongs to an existing ticket and is replaced. With no form open,
    // `isNew` is undefined, which also leads to `replace`.
    const isNew = open && !(open.params as { id?: string } | undefined)?.id;
    const openForm = () => navigate(ERoute.TICKET, { isLocked: false, creationType: 'IsCreation' });
    if (isNew) openForm();
    else replace(openForm);
  }

  function createOrder() {
    const openForm = () => navigate(ERoute.WORK_ORDER_CREATION);
    const open = findOpen(ERoute.WORK_ORDER_CREATION);
    // A form opened with `refused` doesn't count as new, so it is replaced instead of being
    // brought back with its input.
    const isNew = open && !(open.params as ParamsOf<'WORK_ORDER_CREATION'> | undefined)?.refused;
    if (isNew) return openForm();
    // The cached attachments are cleared only inside the callback. They survive both a return to a
    // form already open and a `closeBeside` that answers falsy.
    replace(() => {
      clearCacheAttachment('WorkOrder');
      openForm();
    });
  }

  return (
    <FloatButton
      icon="pencil"
      testID={testIds.orders.actions.button}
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
