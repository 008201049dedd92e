/*
 * Shows the main fields of the ticket's form, then its asset, and last the cards of the customer
 * and the address. `rules` decide field by field what is shown and what is locked, while the
 * settings are asked directly only for the extension fields. Two hooks build the choices for the
 * type and the organization; both watch the form and add the chosen value to what is offered.
 * Input goes to the form through `control`, and nothing is saved here.
 */
import { useMemo } from 'react';
import { useWatch } from 'react-hook-form';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { AddressCard } from '~/components/cards/AddressCard';
import { BusinessPartnerCard } from '~/components/cards/BusinessPartnerCard';
import {
  type AnyControl,
  ExtensionFieldInput,
  FormInputs,
  getExtensionFieldPayload,
  type PickerItem,
} from '~/components/form';
import { UserRow } from '~/components/UserRow';
import { distinct } from '~/core/helpers/lists';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectExtensionFieldList } from '~/models/assets/extensionField';
import { selectOrganization, selectUserOrganizations } from '~/models/people/organization';
import { getUserName, selectUsers } from '~/models/people/users';
import type { TicketForm } from '~/models/tickets/ticketFields';
import { type CreationType, selectTicketTypesList } from '~/models/tickets/ticketSettings';
import { type RecordOf, UserSelectionTypes } from '~/schema';
import type { FieldRules } from './fieldRules';

const { AssetPicker, DatePicker, Form, Picker, SuggestionPicker, TextArea, TextInput } = FormInputs;

interface TicketDetailsSectionProps {
  control: TicketForm['control'];
  rules: FieldRules;
  settings?: RecordOf<'TicketSettings'>;
  creationType?: CreationType;
  /**
   * The type can be chosen only for a new ticket; later its picker is disabled.
   */
  isNew: boolean;
  /**
   * If this list or the next one is empty, its picker is disabled and a placeholder says that
   * there is nothing to choose.
   */
  priorities: PickerItem[];
  statusTypes: PickerItem[];
  /** The customer and the address of the ticket, or of its order. */
  businessPartnerId?: string;
  /**
   * An empty id counts like a missing one: no card is shown.
   */
  addressId?: string;
}

/** What a ticket is about, who reports it, and where it is. */
export function TicketDetailsSection({ control, rules, isNew, ...props }: TicketDetailsSectionProps) {
  const { settings, creationType, priorities, statusTypes, businessPartnerId, addressId } = props;
  const { isShown, isDisabled } = rules;
  // The labels come from both "Ticket" and "Times", so the keys start right below "screens".
  const { t } = useTranslation('screens');
  const types = useTypeItems(control, creationType);
  const organizations = useOrganizationItems(control);
  // These are the suggestions. The name of the chosen reporter is looked up by email in `known`
  // instead; if it isn't there, the email is all that `getUserName` gets.
  const users = useSelector((state: RootState) =>
    selectUsers(state, '', '', UserSelectionTypes.ORGANIZATION, true),
  );
  // Somebody of the office may have reported it.
  const known = useSelector((state: RootState) => state.users.users);
  // A definition alone shows nothing: its field appears only if the settings mark its id as
  // visible, so without settings there is none.
  const extensions = useSelector((state: RootState) => selectExtensionFieldList(state, 'Ticket'));
  // One right covers both parts of the picker: the asset and its location are editable together or
  // not at all.
  const isAssetEditable = !isDisabled('Details.Asset');
  // `isVisible` can be fixed, as the picker is rendered only when the field is shown.
  const asset = { isVisible: true, isEditable: isAssetEditable };
  // Start and end name each other in `deps`: moving one validates the other too, so an error of
  // the pair doesn't linger on the untouched field.
  return (
    <>
      <Card dir="column" style={styles.card}>
        <View style={styles.fields}>
          <Form control={control} name="TicketType">
            <Picker
              label={t('Ticket.type.title')}
              placeholder={t(types.length ? 'Ticket.type.placeholder' : 'Ticket.type.noTypes')}
              values={types}
              disabled={!isNew || !types.length || rules.isLocked}
            />
          </Form>
          {isShown('Details.Title') && (
            <Form control={control} name="Details.Title">
              <TextInput label={t('Ticket.title.label')} disabled={isDisabled('Details.Title')} />
            </Form>
          )}
          {isShown('Details.Reporter') && (
            <Form control={control} name="Details.Reporter">
              <SuggestionPicker
                type="combined"
                label={t('Ticket.reportedBy.label')}
                description={t('Ticket.reportedBy.description')}
                freeText={{
                  label: t('Ticket.reportedBy.freeText.label'),
                  placeholder: t('Ticket.reportedBy.freeText.placeholder'),
                }}
                values={users}
                valueKey="Email"
                mappingKey={userName}
                nameOf={email => getUserName({ Email: email, ...known[email] })}
                keyExtractor={({ Email = '' }) => Email}
                renderItem={({ item }) => <UserRow {...item} />}
                disabled={isDisabled('Details.Reporter')}
                onChangeText={ignore}
              />
            </Form>
          )}
          {isShown('Details.Status') && (
            <Form control={control} name="Details.Status">
              <Picker
                label={t('Ticket.status')}
                placeholder={statusTypes.length ? undefined : t('Ticket.noStatus')}
                values={statusTypes}
                disabled={!statusTypes.length || isDisabled('Details.Status')}
              />
            </Form>
          )}
          {isShown('Details.Priority') && (
            <Form control={control} name="Details.Priority">
              <Picker
                label={t('Ticket.priority')}
                placeholder={priorities.length ? undefined : t('Ticket.noPriorities')}
                values={priorities}
                disabled={!priorities.length || isDisabled('Details.Priority')}
              />
            </Form>
          )}
          {extensions
            .filter(({ ExtensionFieldId = '' }) => settings?.ExtensionField?.[ExtensionFieldId]?.IsVisible)
            .map(definition => {
              // `key` is taken out, since React wants it given by name and not within a spread. Of
              // the rules, only the lock of the whole form applies to these inputs.
              const { key, ...field } = getExtensionFieldPayload(definition);
              return (
                <ExtensionFieldInput
                  key={key}
                  {...field}
                  control={control as AnyControl}
                  disabled={rules.isLocked}
                />
              );
            })}
          {isShown('Details.Description') && (
            <Form control={control} name="Details.Description">
              <TextArea label={t('Ticket.description.label')} disabled={isDisabled('Details.Description')} />
            </Form>
          )}
          {isShown('Details.StartDate') && (
            <Form control={control} name="Details.StartDate" rules={{ deps: 'Details.EndDate' }}>
              <DatePicker showTime label={t('Times.startDate')} disabled={isDisabled('Details.StartDate')} />
            </Form>
          )}
          {isShown('Details.EndDate') && (
            <Form control={control} name="Details.EndDate" rules={{ deps: 'Details.StartDate' }}>
              <DatePicker showTime label={t('Times.endDate')} disabled={isDisabled('Details.EndDate')} />
            </Form>
          )}
          {isShown('Details.Organization') && (
            <Form control={control} name="Details.Organization">
              <Picker
                label={t('Ticket.organization')}
                placeholder={organizations.length ? undefined : t('Ticket.noOrganization')}
                values={organizations}
                disabled={!organizations.length || isDisabled('Details.Organization')}
              />
            </Form>
          )}
        </View>
      </Card>
      {isShown('Details.Asset') && (
        <Form control={control} name="Details.Asset">
          <AssetPicker validationRules={{ asset, assetLocation: asset }} />
        </Form>
      )}
      {!!businessPartnerId && <BusinessPartnerCard businessPartnerId={businessPartnerId} />}
      {!!addressId && <AddressCard addressId={addressId} />}
    </>
  );
}

/**
 * Kept outside the component, so the picker gets the same array in each render.
 */
const userName = ['FirstName', 'LastName'];

/** The form passes its own handler on to the input. */
const ignore = () => undefined;

/** The types to choose from. That of a stored ticket stays, even if it is no longer offered. */
function useTypeItems(control: TicketForm['control'], creationType?: CreationType): PickerItem[] {
  // Watched, so the choices follow the form: after a switch away from a type that isn't offered,
  // that type drops out of them.
  const chosen = useWatch({ control, name: 'TicketType' });
  const offered = useSelector((state: RootState) => selectTicketTypesList(state, creationType));
  const types = useSelector((state: RootState) => state.ticketTypes);
  return useMemo(() => {
    // The chosen type goes last and counts once: A and B offered with C chosen gives A, B, C, and
    // with B chosen just A, B.
    const ids = distinct([...offered.map(({ TicketTypeId }) => TicketTypeId), chosen]);
    return ids.map(id => {
      // The id leads, and the description follows if there is one: "M1 - Repair", or just "M1"
      // without it.
      const title = getTranslationByDescription(types[id]?.Descriptions);
      return { key: id, value: id, title: [id, title].filter(Boolean).join(' - ') };
    });
  }, [offered, types, chosen]);
}

/**
 * The organizations of the user, and the one the ticket holds even if it isn't among them, so that
 * the picker can show its name.
 */
function useOrganizationItems(control: TicketForm['control']): PickerItem[] {
  const chosen = useWatch({ control, name: 'Details.Organization' });
  const own = useSelector((state: RootState) => selectUserOrganizations(state));
  // If it isn't found, the list is just the user's own.
  const held = useSelector((state: RootState) => selectOrganization(state, chosen));
  // The set compares by identity, so an organization that both selectors return as the same object
  // is listed once. A missing id or name becomes ''.
  return useMemo(
    () =>
      [...new Set(held ? [...own, held] : own)].map(({ OrganizationId: id = '', Name = '' }) => ({
        key: id,
        value: id,
        title: Name,
      })),
    [own, held],
  );
}

const styles = StyleSheet.create({
  card: { paddingVertical: 12 },
  fields: { gap: 20, paddingTop: 8 },
});
