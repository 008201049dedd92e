/*
 * Lays out the ticket form from values that were prepared before it mounts. The form hook holds
 * the input and yields the settings, and the saving hook turns that input into save and cancel.
 * Whether the ticket is closed and whether it was edited decide together if it is locked, and the
 * lock then reaches the field rules, the lists, the images and the footer. The list screens get
 * the form's own methods through their route params, so their entries stay part of this form's
 * input.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { DocumentsCard } from '~/components/cards/DocumentsCard';
import { ImagesCard } from '~/components/cards/ImagesCard';
import type { RootState } from '~/core/store';
import { selectDocuments } from '~/models/attachments/documents';
import { selectTicketCommentsCount } from '~/models/orders/comments';
import { selectOrder } from '~/models/orders/orders';
import { selectIsTicketLocked } from '~/models/tickets/lock';
import { toStatusItem } from '~/models/tickets/statusTypes';
import { itemsVisible } from '~/models/tickets/ticketSettings';
import type { ParamsOf } from '~/routing/RouteParams';
import { useCloseAbove } from '~/routing/useCloseAbove';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { getFieldRules } from './fieldRules';
import type { PreparedForm } from './prepareForm';
import { TicketDamageSection } from './TicketDamageSection';
import { TicketDetailsSection } from './TicketDetailsSection';
import { TicketNavigationCard } from './TicketNavigationCards';
import { useTicketForm } from './useTicketForm';
import { useTicketSaving } from './useTicketSaving';

interface TicketFormProps {
  params: ParamsOf<'TICKET'>;
  prepared: PreparedForm;
}

/**
 * `name` has three uses: it asks the settings whether the list is shown, it picks the card's
 * texts, and it is the form field whose entries are counted. All three must know it. Deleted
 * entries stay in the field but aren't counted, so three entries with one deleted show 2.
 */
const lists = [
  { name: 'Items', route: ERoute.TICKET_ITEM_LIST, type: 'Item' },
  { name: 'Tasks', route: ERoute.TICKET_TASK_LIST, type: 'Task' },
  { name: 'Actions', route: ERoute.TICKET_ACTION_LIST, type: 'Action' },
] as const;

export function TicketForm({ params, prepared }: TicketFormProps) {
  // `opened` is undefined for a new ticket and for one that is staged with an answer. `ticketId`
  // is set even then, so pictures and documents can refer to it.
  const { opened, ticketId, statusTypes } = prepared;
  const { creationType = '' } = params;
  const { navigate } = useNavigation();
  const closeAbove = useCloseAbove();
  const form = useTicketForm(prepared, creationType);
  const { control, formState, settings, priorities, codes, watch } = form;
  // A lock in the route params wins. Otherwise the store decides, so this can change while the
  // form is open.
  const isClosed = useSelector(
    (state: RootState) =>
      Boolean(params.isLocked) || selectIsTicketLocked(state, opened?.TicketId, statusTypes.length > 0),
  );
  // The state keeps the value of the first render. A ticket that is closed later therefore stays
  // writable for the saving hook, while `isClosed` turns true.
  const [isReadOnly] = useState(isClosed);
  // This hook must run before `isLocked` is known, since `isEdited` comes from it. That is why it
  // gets `isReadOnly` instead.
  const { save, cancel, orderId, isEdited } = useTicketSaving(form, {
    params,
    prepared,
    settings,
    isReadOnly,
  });
  // If the office closes a ticket while the user edits it, the input can still be stored.
  const isLocked = isClosed && !isEdited;
  // Computed on each render, so another ticket type or a changed lock takes effect at once.
  const rules = getFieldRules(settings, isLocked);

  const comments = useSelector((state: RootState) => selectTicketCommentsCount(state, ticketId));
  // The selector returns a boolean, so the form isn't rendered again when a second document joins
  // the first.
  const hasDocuments = useSelector(
    (state: RootState) =>
      Object.keys(selectDocuments(state, { container: 'TicketAttachment', objectId: ticketId })).length > 0,
  );
  const order = useSelector((state: RootState) => selectOrder(state, orderId));
  // An opened ticket is taken as a whole: if it has no address, that of the order doesn't fill the
  // gap. A new ticket takes both from its order, or has neither.
  const { BusinessPartnerId, AddressId } = opened ?? (orderId ? order : {});
  const methods = { control, getValues: form.getValues, setValue: form.setValue };
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView>
        <View style={styles.cards}>
          <TicketDetailsSection
            control={control}
            rules={rules}
            settings={settings}
            creationType={creationType}
            isNew={!opened}
            priorities={priorities}
            statusTypes={statusTypes.map(toStatusItem)}
            businessPartnerId={BusinessPartnerId}
            addressId={AddressId}
          />
          <TicketDamageSection
            control={control}
            rules={rules}
            settings={settings}
            locations={codes['Damage.Location']}
          />
          {opened && (
            <TicketNavigationCard
              of="comments"
              amount={comments}
              onPress={() => {
                // Navigation waits for the consent of `closeAbove`. The comments get no form
                // methods, as they aren't part of the form's input.
                if (closeAbove()) navigate(ERoute.TICKET_COMMENT_LIST, { move: ERoute.TICKET, isLocked });
              }}
            />
          )}
          {lists.map(
            ({ name, route, type }) =>
              itemsVisible(settings, name) && (
                <TicketNavigationCard
                  key={name}
                  of={name}
                  amount={watch(name).filter(({ IsDeleted }) => !IsDeleted).length}
                  onPress={() => {
                    if (closeAbove()) navigate(route, { methods, isLocked, type, creationType });
                  }}
                />
              ),
          )}
          {hasDocuments && <DocumentsCard container="TicketAttachment" objectId={ticketId} />}
          {rules.isShown('Image') && (
            <ImagesCard isStaged objectId={ticketId} objectType="Ticket" isLocked={isLocked} />
          )}
        </View>
      </KeyboardAwareScrollView>
      <ActionFooter
        onCancel={cancel}
        onSubmit={isLocked ? undefined : save}
        isSubmitDisabled={Object.keys(formState.errors).length > 0}
        loading={formState.isSubmitting}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { gap: 8, padding: 8 },
});
