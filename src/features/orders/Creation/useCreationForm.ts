/*
 * Holds the state behind the form for a new order and adapts it to the chosen order type. Another
 * type resets the fields that depend on it, and new settings or choices rebuild the rules. A
 * restored draft also changes the type but must not cause a reset, so the draft and the reset
 * share the reference to the last type.
 */
import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { useForm, useFormDraft } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { selectExtensionFieldList } from '~/models/assets/extensionField';
import type { LocalWorkOrder } from '~/models/orders/creation/newOrder';
import { selectPriorities } from '~/models/types/priority';
import { selectWorkTypes } from '~/models/types/workTypes';
import {
  getStartValues,
  NEW_ORDER,
  selectSettingsInForce,
  type WorkOrderCreationValues,
} from './creationValues';
import { getWorkOrderCreationSchema } from './schema';

/** The form for a new order. It is filled once; its fields and rules follow the chosen order type. */
export function useCreationForm(isFollowUp: boolean, refused?: LocalWorkOrder) {
  // The initializer runs once, so the start values keep their dates and identity across renders.
  // The form's defaults, the rules and the hidden start all refer to this one object.
  const [start] = useState(() => getStartValues(store.getState(), isFollowUp, refused));
  const form = useForm<WorkOrderCreationValues>({ mode: 'all', defaultValues: start });
  const { getValues, setValue, updateSchema, watch } = form;
  const orderType = watch('OrderTypeId');
  const settings = useSelector((state: RootState) => selectSettingsInForce(state, orderType));
  const definitions = useSelector((state: RootState) => selectExtensionFieldList(state, 'WorkOrder'));
  // Before a type is chosen, the work types come from the same fallback type as the settings.
  const workTypes = useSelector((state: RootState) => selectWorkTypes(state, orderType || 'PM03'));
  const priorities = useSelector((state: RootState) => selectPriorities(state, orderType));

  useEffect(() => void store.dispatch.extensionField.getExtensionField('WorkOrder'), []);

  // Only another order type changes what was entered, and a reload of the settings doesn't.
  const lastType = useRef(start.OrderTypeId);
  // On opening, the type equals the remembered one, so a refused order keeps its work type and
  // priority.
  useEffect(() => {
    if (orderType === lastType.current) return;
    lastType.current = orderType;
    // Reading the store here keeps settings and priorities out of the dependencies, so that their
    // reload doesn't run the effect.
    const state = store.getState();
    setValue('WorkTypeId', '', { shouldDirty: true, shouldValidate: true });
    // The priority survives if the new type offers it too: "high" stays where "high" is in the
    // list and is emptied elsewhere. The work type is emptied in either case.
    const isOffered = selectPriorities(state, orderType).some(
      ({ value }) => value === getValues('PriorityId'),
    );
    if (!isOffered) setValue('PriorityId', '', { shouldDirty: true });
    const { HasDirectProcessing = false } = selectSettingsInForce(state, orderType) ?? {};
    setValue('hasDirectProcessing', HasDirectProcessing, { shouldDirty: true });
  }, [orderType, getValues, setValue]);

  const orderId = useSelector(({ orders }: RootState) => (isFollowUp ? orders.selectedId : ''));
  // The order and the refused task are part of the name, so a plain new order, a follow-up and a
  // refused order don't share a draft.
  useFormDraft(['order', orderId, refused?.workOrderTasks[0].taskId].join(' '), form, {
    owner: { ObjectType: 'WorkOrder', ObjectId: NEW_ORDER },
    // Notes the draft's type as already handled. Otherwise the effect above would take it for a
    // new choice and overwrite the restored work type and checkbox.
    prepare({ OrderTypeId }) {
      if (OrderTypeId) lastType.current = String(OrderTypeId);
    },
  });

  useEffect(() => {
    // Fields that aren't listed here count as having choices.
    const lacking: Record<string, boolean> = {
      ORDER_WORK_TYPE: !workTypes.length,
      PRIORITY: !priorities.length,
    };
    // This runs again when choices arrive, so a mandatory priority becomes required once there is
    // one to choose.
    updateSchema(getWorkOrderCreationSchema(settings, definitions, start, field => !!lacking[field]));
  }, [settings, definitions, start, workTypes, priorities, updateSchema]);

  return { ...form, start, settings, definitions, workTypes, priorities };
}
