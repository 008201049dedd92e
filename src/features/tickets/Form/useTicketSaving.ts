import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { useFormDraft, useUnsavedInput } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { selectExtensionFieldList } from '~/models/assets/extensionField';
import { getRemovedKeys, getStagedPictures } from '~/models/attachments/attachments';
import { toStatus } from '~/models/tickets/statusTypes';
import type { TicketPayload } from '~/models/tickets/ticket';
import type { TicketFormValues } from '~/models/tickets/ticketFields';
import { hasField } from '~/models/tickets/ticketSettings';
import type { ParamsOf } from '~/routing/RouteParams';
import { useCloseAbove } from '~/routing/useCloseAbove';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, type RecordOf, TicketStatusCategoryType } from '~/schema';
import type { PreparedForm } from './prepareForm';
import { getShownValues } from './startValues';
import type { useTicketForm } from './useTicketForm';

interface Saved {
  params: ParamsOf<'TICKET'>;
  prepared: PreparedForm;
  settings?: RecordOf<'TicketSettings'>;
  /** Nothing could be edited when the form opened. */
  isReadOnly: boolean;
}

/** Stores or stages the ticket of a form, and asks before unsaved input is lost. */
export function useTicketSaving(
  form: ReturnType<typeof useTicketForm>,
  { params, prepared, settings, isReadOnly }: Saved,
) {
  const { formState, handleSubmit } = form;
  const { id = '', isTicketStaged = false, creationType = '' } = params;
  const { ticketId, opened, values: start, statusTypes } = prepared;
  const navigation = useNavigation();
  const closeAbove = useCloseAbove();
  const orderId = useOrderId();
  useSelection(opened ? ticketId : '');
  const arePicturesEdited = useArePicturesEdited(ticketId);
  const about = [orderId, id, creationType, params.assetId, params.locationId];
  useFormDraft(opened || isReadOnly ? undefined : ['request', ...about].join(' '), form, {
    owner: { ObjectType: 'Ticket', ObjectId: ticketId },
  });

  async function write(values: TicketFormValues) {
    const state = store.getState();
    const status = opened
      ? statusTypes.find(type => type.StatusCategoryTypeId === values.Details.Status)
      : statusTypes.find(type => type.StatusCategoryKey === TicketStatusCategoryType.OPEN);
    const isStatusChanged = !opened || values.Details.Status !== start.Details.Status;
    const payload: TicketPayload = {
      ticketId,
      values: getShownValues(values, prepared.untouched, settings, selectExtensionFieldList(state, 'Ticket')),
      initial: opened && start,
      opened,
      creationType,
      orderId,
      assignmentId: orderId && state.workOrderSchedulingAssignment.selectedId,
      pictures: getStagedPictures(state, ticketId),
      removedPictureIds: getRemovedKeys(state, ticketId),
      status: isStatusChanged ? toStatus(status) : undefined,
      isDamageEndShown: hasField('Damage.EndDate', settings),
    };
    if (isTicketStaged) await store.dispatch.ticket.addStagedTicket({ [id]: payload });
    else await store.dispatch.ticket.updateTicket(payload);
  }

  /** Rejects if the ticket isn't stored. The user then sees why. */
  async function submit() {
    let isStored = false;
    await handleSubmit(async values => {
      await write(values);
      isStored = true;
    })();
    if (!isStored) throw new Error('The form has errors');
  }

  // A guard belongs to the route on top, and above the form there are only screens that work on its values.
  const isFocused = useIsFocused();
  const isEdited = (formState.isDirty || arePicturesEdited) && !isReadOnly;
  const close = useUnsavedInput(isEdited && isFocused, undefined, {
    title: 'screens:Checklist.alert.title',
    text: 'screens:Checklist.alert.description',
    leave: 'screens:Checklist.alert.cancelButton',
    save: { label: 'screens:Checklist.alert.saveButton', run: submit },
  });

  // A list that a tablet shows beside the form first has to close, or the form would be left without a question.
  const [isCancelled, setCancelled] = useState(false);
  useEffect(() => {
    if (!isCancelled || !isFocused) return;
    setCancelled(false);
    navigation.goBack();
  }, [isCancelled, isFocused, navigation]);

  /** Leaves without a question. */
  function leave() {
    close(() => {
      const { routes } = navigation.getState();
      const isOpen = (name: ERoute) => routes.some(route => route.name === name);
      if (isTicketStaged || isOpen(ERoute.SMARTFROM) || !isOpen(ERoute.ORDER_DETAILS)) navigation.goBack();
      else navigation.jumpOnStack(ERoute.ORDER_DETAILS);
    });
  }
  return {
    isEdited,
    orderId,
    cancel: () => void (closeAbove() && (isEdited ? setCancelled(true) : leave())),
    save: () => void (closeAbove() && submit().then(leave, () => undefined)),
  };
}

/** The order from which the ticket is raised. The ticket list and the asset browser belong to none. */
function useOrderId(): string {
  const { routes } = useNavigation().getState();
  const isInOrder = routes.some(({ name }) => name === ERoute.ORDER || name === ERoute.ORDER_DETAILS);
  const selectedId = useSelector(({ orders }: RootState) => orders.selectedId);
  const [orderId] = useState(isInOrder ? selectedId : '');
  return orderId;
}

/** Comments and settings go by the selected ticket. This keeps it in step with the form. */
function useSelection(ticketId: string) {
  const { setSelectedId } = store.dispatch.ticket;
  const isFocused = useIsFocused();
  const selectedId = useSelector(({ ticket }: RootState) => ticket.selectedId);
  useEffect(() => {
    if (isFocused && selectedId !== ticketId) setSelectedId(ticketId);
  }, [isFocused, selectedId, ticketId, setSelectedId]);
  useEffect(
    () => () => {
      if (store.getState().ticket.selectedId === ticketId) setSelectedId('');
    },
    [ticketId, setSelectedId],
  );
}

/** Whether the user has changed the ticket's pictures. They are forgotten when the form closes. */
function useArePicturesEdited(ticketId: string): boolean {
  const staged = useSelector((state: RootState) =>
    getStagedPictures(state, ticketId)
      .map(({ key }) => key)
      .join(),
  );
  const [atFirst] = useState(staged);
  const hasRemoved = useSelector((state: RootState) => getRemovedKeys(state, ticketId).length > 0);
  useEffect(() => () => void store.dispatch.attachments.clearStagedPictures(ticketId), [ticketId]);
  return hasRemoved || staged !== atFirst;
}
