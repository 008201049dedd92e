/*
 * Edits one entry of a ticket in a form of its own, while the ticket's form arrives through the
 * route as `methods`. What that form holds is read once at the start; the settings then decide
 * which fields appear, and the catalogues which of them are code pickers. Saving or removing
 * writes to the ticket's form and closes the screen, so up to then the input exists only here. A
 * new entry is one whose `index` holds nothing yet.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { FormFrame, FormInputs, useForm, useUnsavedInput } from '~/components/form';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import type { CodeValue, TicketForm } from '~/models/tickets/ticketFields';
import { selectTicketSettings } from '~/models/tickets/ticketSettings';
import { UtilsManager } from '~/platform';
import type { ParamsOf } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { CodePicker } from '../CodePicker';
import { getItemFieldValidationSchema } from '../schema';
import { useTicketCodes } from '../useTicketCodes';
import {
  type Entry,
  getEntryFields,
  getItemText,
  isCode,
  modes,
  putEntry,
  removeEntry,
  toName,
} from './entries';
import { titles } from './TicketSubItemListScreen';

const { Form, Picker, TextInput } = FormInputs;

/** One item, task or action of a ticket. On tablets it is a dialog. */
export function TicketItemEditScreen() {
  // Checked out here, since the editor's hooks need the form and can't be skipped inside it.
  const params = useRouteParams(ERoute.TICKET_ITEM_EDIT);
  return params.methods ? <EntryEditor {...params} methods={params.methods} /> : null;
}

type EntryEditorProps = ParamsOf<'TICKET_ITEM_EDIT'> & { methods: TicketForm };

function EntryEditor({ methods, type = 'Item', index = 0, creationType, isModal = false }: EntryEditorProps) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const mode = modes[type];
  const title = t(`screens:Ticket.${titles[mode]}`);
  useLayoutEffect(() => navigation.setOptions({ title }), [navigation, title]);

  // The ticket's form lies below, and can't change meanwhile.
  const [{ items, held, ticketType }] = useState(() => ({
    items: methods.getValues('Items'),
    held: methods.getValues(mode)[index] as Entry | undefined,
    ticketType: methods.getValues('TicketType'),
  }));
  const settings = useSelector((state: RootState) => selectTicketSettings(state, ticketType, creationType));
  const codes = useTicketCodes(methods.control, creationType);
  const fields = getEntryFields(settings, mode).filter(({ Key }) => Key !== 'Tasks.ItemId' || items.length);
  // `isCode` has to come first: a key without a catalogue has no list whose length could be read.
  const lacksChoices = (key: string) => isCode(key, codes) && !codes[key].length;
  const { control, formState, handleSubmit, setValue, watch } = useForm<Entry>({
    schema: getItemFieldValidationSchema(fields, lacksChoices),
    defaultValues: held ?? {},
  });
  const close = useUnsavedInput(formState.isDirty);
  // A new item gets a fresh id, which tasks can then link to. A task's `ItemId` is that link, and
  // comes from its field. The order of the spreads keeps what the entry held beyond its fields,
  // such as `stored`, and lets the input win.
  const save = handleSubmit(async values => {
    const ItemId = held?.ItemId || (mode === 'Items' ? await UtilsManager.generateUUID() : '');
    putEntry(methods, mode, index, { ItemId, ...held, ...values });
    close();
  });
  function remove() {
    removeEntry(methods, mode, index);
    close();
  }

  const chosen = useRef<Entry>(held ?? {});
  /** The description of another code no longer fits. */
  function clearDescription(name: string, code: CodeValue) {
    // Both ids count: going from group A, code 1 to group B, code 1 clears the description, while
    // picking A and 1 again keeps it. With no code before, the first comparison already differs,
    // so `before.group` is never read from undefined.
    const before = chosen.current[name] as CodeValue | undefined;
    chosen.current = { ...chosen.current, [name]: code };
    if (before?.code !== code.code || before.group !== code.group) setValue(`${name}Description`, '');
  }
  /** A description belongs to its code, if the entry has one. */
  const lacksCode = (key: string) => {
    // "Items.DamageDescription" gives "Items.Damage", which has to be among the fields to matter.
    // A key without that word stays the same, and is never blocked here.
    const code = key.replace('Description', '');
    const isShown = code !== key && fields.some(({ Key }) => Key === code);
    // `watch` renders again on a new choice, so the description opens as soon as its code is
    // picked.
    return isShown && !(watch(toName(code)) as CodeValue | undefined)?.code;
  };

  // Numbered by id, on a copy, so the form's own order stays: of the items "b" and "a", "a"
  // becomes 1 and "b" becomes 2.
  const links = items
    .toSorted((one, other) => (one.ItemId < other.ItemId ? -1 : 1))
    .map((item, place) => ({
      key: `${place + 1}.${item.ItemId}`,
      value: item.ItemId,
      title: `${place + 1}. ${getItemText(item, codes) || item.ItemId}`,
    }));
  return (
    <FormFrame
      isModal={isModal}
      isSaving={formState.isSubmitting}
      save={save}
      remove={held ? remove : undefined}
    >
      {fields.map(({ Key, IsEditable, IsMandatory }) => {
        const name = toName(Key);
        const input = {
          label: t(`screens:Ticket.fields.${Key}` as 'screens:Ticket.fields.Items.Part'),
          required: IsMandatory,
          disabled: !IsEditable || lacksCode(Key),
        };
        return (
          <Form key={Key} control={control} name={name}>
            {isCode(Key, codes) ? (
              <CodePicker
                {...input}
                groups={codes[Key]}
                onValueChanged={code => clearDescription(name, code as CodeValue)}
              />
            ) : Key === 'Tasks.ItemId' ? (
              <Picker {...input} placeholder={t('screens:Ticket.selectValue')} values={links} />
            ) : (
              <TextInput {...input} />
            )}
          </Form>
        );
      })}
    </FormFrame>
  );
}
