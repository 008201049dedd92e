/*
 * Collects the input for a new order and hands it to the store. The chosen type selects the
 * settings, and these decide which fields are shown, mandatory and editable. The rules themselves
 * come from `newOrderForm`, and this screen applies them on each render and again on saving. Text
 * and choices live in the form, whereas pictures are staged in the attachments of the store under
 * a temporary owner. The screen closes as soon as the order is stored or queued.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import {
  ExtensionFieldInput,
  FormInputs,
  getExtensionFieldPayload,
  useForm,
  useUnsavedInput,
} from '~/components/form';
import { ImagesCard } from '~/components/ImagesCard';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectAsset } from '~/models/assets/assets';
import { selectExtensionFieldList } from '~/models/assets/extensionField';
import { selectAttachments } from '~/models/attachments/attachments';
import { selectOrder } from '~/models/orders/orders';
import { selectWorkOrderCreationSettings } from '~/models/settings/workOrderCreationSettings';
import { selectOrderTypesBySettings } from '~/models/types/orderTypes';
import { selectPriorities } from '~/models/types/priority';
import { selectWorkTypes } from '~/models/types/workTypes';
import { useRouteParams } from '~/routing/useRouteParams';
import { EAssetType, ERoute } from '~/schema';
import {
  findNewOrderErrors,
  getChecklistRules,
  getShownExtensions,
  isFieldEditable,
  isFieldMandatory,
  isFieldShown,
  type NewOrderValues,
  toShownValues,
} from '../rules/newOrderForm';

const { AssetPicker, Checkbox, DatePicker, Form, Picker, TextArea, TextInput } = FormInputs;

/** Before a type is chosen, the form has the fields of this one. */
const FIRST_TYPE = 'PM03';
/** The owner of the pictures, until the order has an id. */
const NEW_ORDER = 'workOrderId_NEW';
/**
 * In milliseconds, like the dates in the form.
 */
const HOUR = 60 * 60_000;

/** The form for a new order, or for one that follows the open order. The settings say which fields it has. */
export function WorkOrderCreationScreen() {
  const { t } = useTranslation('screens:WorkOrderCreation');
  const { isFollowUp = false } = useRouteParams(ERoute.WORK_ORDER_CREATION);
  // The same flag selects both the settings and the order types on offer, so the two can't
  // disagree about the kind of creation.
  const flag = isFollowUp ? 'IsFollowOn' : 'IsCreation';
  // The initializer runs once. Calling `getStart` on each render would read the clock and the open
  // order anew each time.
  const [start] = useState(() => getStart(isFollowUp));
  // Turns true with the first press on create and stays so. Until then no error is shown, so an
  // untouched form isn't full of them.
  const [isAttempted, setAttempted] = useState(false);
  const [isSaving, setSaving] = useState(false);
  const { control, formState, getValues, setValue, watch } = useForm({ defaultValues: start });
  // Watching all values renders the screen on every input, which keeps the settings, the choices
  // and the errors in step with it.
  const values = watch();
  const type = values.OrderTypeId || FIRST_TYPE;

  const settings = useSelector((state: RootState) => selectWorkOrderCreationSettings(state, type, flag));
  const types = useSelector((state: RootState) => selectOrderTypesBySettings(state, flag)) ?? [];
  const workTypes = useSelector((state: RootState) => selectWorkTypes(state, type));
  // Goes by the chosen type itself, without falling back on FIRST_TYPE as the settings and work
  // types do.
  const priorities = useSelector((state: RootState) => selectPriorities(state, values.OrderTypeId));
  const definitions = useSelector((state: RootState) => selectExtensionFieldList(state, 'WorkOrder'));
  const images = useSelector((state: RootState) => selectAttachments(state, NEW_ORDER, 'WorkOrder'));
  // Pictures aren't form values, so `isDirty` knows nothing of them. A form with just a picture
  // counts as unsaved input because of the second condition.
  const close = useUnsavedInput(formState.isDirty || images.length > 0);
  useEffect(() => {
    store.dispatch.extensionField.getExtensionField('WorkOrder');
  }, []);
  // Another type has other choices.
  useEffect(() => {
    // A priority or work type that the new type doesn't offer is emptied, and one that both types
    // share is kept. The values are read through `getValues` and left out of the dependencies on
    // purpose: if the effect ran on each input, it would undo the user's own tick at
    // `hasDirectProcessing`, which is set back to the default of the settings here.
    const { PriorityId, WorkTypeId } = getValues();
    if (!priorities.some(({ value }) => value === PriorityId)) setValue('PriorityId', '');
    if (!workTypes.some(({ value }) => value === WorkTypeId)) setValue('WorkTypeId', '');
    setValue('hasDirectProcessing', settings?.HasDirectProcessing === true);
  }, [settings, priorities, workTypes, getValues, setValue]);

  // After the first attempt the errors are worked out on each render, so a message goes away once
  // its field is put right.
  const errors = isAttempted ? findNewOrderErrors(values, settings, definitions) : {};
  const errorOf = (name: string) => {
    const message = errors[name];
    return message ? { message } : undefined;
  };
  // Pictures have no form field to carry an error, so they are checked apart from the others: here
  // for `save`, and on their card through `isMandatory`.
  const needsImage = isFieldMandatory('images', settings);

  async function save() {
    // This takes effect with the next render. At the first press `errors` is therefore still
    // empty, and the check below has to be done afresh.
    setAttempted(true);
    const isWrong = Object.keys(findNewOrderErrors(values, settings, definitions)).length > 0;
    // `isSaving` turns away further presses once the form shows that it is saving.
    if (isWrong || isSaving || (needsImage && !images.length)) return;
    setSaving(true);
    try {
      // The checklist rules are worked out from the values that `toShownValues` returns, not from
      // the raw input. They are spread last, so they win over a field of the same name.
      const order = toShownValues(values, settings, definitions);
      await createOrder({
        ...order,
        ...getChecklistRules(settings?.CheckListRules, order),
        images,
        isFollowUp,
      });
      // Reached only after the order has been stored or queued. A failure skips both calls, so the
      // form stays open with its pictures. After success `isSaving` stays true, as the screen is
      // on its way out.
      close();
      store.dispatch.attachments.clearCacheAttachment('WorkOrder');
    } catch {
      // The user has been told, and the input stays.
      setSaving(false);
    }
  }

  // Gives false for a hidden date, which React renders as nothing.
  const date = (name: 'StartDate' | 'EndDate', label: string) =>
    isFieldShown(name, settings) && (
      <Form control={control} name={name} error={errorOf(name)}>
        <DatePicker label={label} showTime />
      </Form>
    );
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView contentContainerStyle={styles.cards}>
        <Card icon="plus" iconSize={16} title={t('header')} dir="column">
          <View style={styles.fields}>
            <Form control={control} name="Title" error={errorOf('Title')}>
              <TextInput label={t('title.label')} placeholder={t('title.placeholder')} />
            </Form>
            <Form control={control} name="OrderTypeId" error={errorOf('OrderTypeId')}>
              <Picker
                label={t('type.label')}
                values={types}
                disabled={!types.length}
                placeholder={t(`type.placeholder.${types.length ? 'selectType' : 'missingTypes'}`)}
              />
            </Form>
            {isFieldShown('WorkTypeId', settings) && (
              <Form control={control} name="WorkTypeId" error={errorOf('WorkTypeId')}>
                <Picker label={t('workType.label')} values={workTypes} />
              </Form>
            )}
            {isFieldShown('PriorityId', settings) && (
              <Form control={control} name="PriorityId" error={errorOf('PriorityId')}>
                <Picker label={t('priority.label')} values={priorities} />
              </Form>
            )}
            {date('StartDate', t('startDate.label'))}
            {date('EndDate', t('endDate.label'))}
            {getShownExtensions(definitions, settings).map(({ definition, required }) => {
              // React wants the key given directly and not within spread props, so it is taken out
              // of the rest.
              const { key, ...field } = getExtensionFieldPayload(definition);
              return (
                <ExtensionFieldInput
                  key={key}
                  {...field}
                  control={control}
                  required={required}
                  error={errorOf(field.name)}
                />
              );
            })}
            {isFieldShown('Description', settings) && (
              <Form control={control} name="Description" error={errorOf('Description')}>
                <TextArea label={t('description.label')} placeholder={t('description.placeholder')} />
              </Form>
            )}
            {settings?.HasDirectProcessing && (
              <Form control={control} name="hasDirectProcessing">
                <Checkbox label={t('hasDirectProcessing')} />
              </Form>
            )}
          </View>
        </Card>
        {isFieldShown('images', settings) && (
          <ImagesCard
            objectId={NEW_ORDER}
            objectType="WorkOrder"
            isStaged
            isLocked={false}
            isMandatory={isAttempted && needsImage}
          />
        )}
        {isFieldShown('asset', settings) && (
          <Form control={control} name="asset" error={errorOf('asset')}>
            <AssetPicker
              validationRules={{
                asset: { isVisible: true, isEditable: isFieldEditable('asset', settings) },
                assetLocation: { isVisible: true, isEditable: isFieldEditable('asset', settings) },
              }}
            />
          </Form>
        )}
      </KeyboardAwareScrollView>
      <ActionFooter
        onCancel={() => close()}
        submitLabel={t('commons:create')}
        onSubmit={save}
        loading={isSaving}
      />
    </View>
  );
}

/** Resolves once the order is stored or queued. Sending it goes on. */
const createOrder = (order: Parameters<typeof store.dispatch.orders.createWorkOrder>[0]) =>
  new Promise<void>((resolve, reject) => {
    // A promise settles once, so the first call counts. Usually that is meant to be `onStored`; if
    // it is never called, the end of the whole effect resolves instead. A failure before storing
    // rejects and reaches the form, while one after it changes nothing here.
    store.dispatch.orders.createWorkOrder({ ...order, onStored: resolve }).then(() => resolve(), reject);
  });

function getStart(isFollowUp: boolean): NewOrderValues {
  const state = store.getState();
  // Read once for both dates, so they are exactly an hour apart: a start of 1,000,000 gives an end
  // of 4,600,000.
  const now = Date.now();
  // Only a follow-up takes over the title and place of the open order. Otherwise the empty object
  // leaves the title '' and both ids undefined.
  const { Title = '', AssetId, AssetLocationId } = isFollowUp ? selectOrder(state) : {};
  // The order's AssetId may itself name a location. With AssetId 'A' of type LOCATION the form
  // starts with `{ locationId: 'A' }`, with any other or unknown type with `{ assetId: 'A' }`.
  // Without an AssetId it falls back on the AssetLocationId.
  const isLocation = selectAsset(state, AssetId)?.Type === EAssetType.LOCATION;
  return {
    Title,
    OrderTypeId: '',
    WorkTypeId: '',
    PriorityId: '',
    StartDate: now,
    EndDate: now + HOUR,
    Description: '',
    hasDirectProcessing: false,
    asset: AssetId && !isLocation ? { assetId: AssetId } : { locationId: AssetId || AssetLocationId },
    extensions: {},
  };
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { gap: 8, padding: 8, paddingBottom: 80 },
  fields: { gap: 20, paddingTop: 8 },
});
