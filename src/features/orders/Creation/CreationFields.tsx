/*
 * Draws the input fields of a new order from what `useCreationForm` returns. The component keeps
 * no state of its own: `control` ties each input to the form, and the settings decide which inputs
 * appear and which are marked as required. Title and type don't depend on the settings. The two
 * dates name each other in `deps`, so that validating a change to one also validates the other, as
 * a new start can make an end wrong or right again.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import {
  type AnyControl,
  ExtensionFieldInput,
  FormInputs,
  getExtensionFieldPayload,
} from '~/components/form';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { canBeFilled } from '~/models/assets/extensionField';
import { getSettingField, hasField } from '~/models/tickets/ticketSettings';
import { selectOrderTypesBySettings } from '~/models/types/orderTypes';
import type { useCreationForm } from './useCreationForm';

const { Checkbox, DatePicker, Form, Picker, TextArea, TextInput } = FormInputs;

interface CreationFieldsProps {
  /**
   * Typed by the hook's result, so a change to what the hook returns shows up here at compile
   * time.
   */
  form: ReturnType<typeof useCreationForm>;
  isFollowUp: boolean;
}

/** What the new order is about, as far as the settings of its type ask for it. */
export function CreationFields({ form, isFollowUp }: CreationFieldsProps) {
  const { control, definitions, priorities, settings, workTypes } = form;
  const { t } = useTranslation('screens:WorkOrderCreation');
  // The selector may give nothing. The empty list then disables the type picker and changes its
  // placeholder to say that types are missing.
  const types =
    useSelector((state: RootState) =>
      selectOrderTypesBySettings(state, isFollowUp ? 'IsFollowOn' : 'IsCreation'),
    ) ?? [];
  // The keys are those of the settings and differ from the names in the form: 'ORDER_WORK_TYPE'
  // governs the field `WorkTypeId`. Both have to be matched by hand when a field is added.
  const isShown = (key: string) => hasField(key, settings);
  // For work type and priority this is only half the answer. Their pickers are required only if
  // there is something to pick: with IsMandatory true and an empty list the result is false, as
  // the user couldn't meet the demand.
  const isRequired = (key: string) => getSettingField(key, settings).IsMandatory;
  return (
    <Card icon="plus" iconSize={16} title={t('header')} dir="column" style={styles.card}>
      <View style={styles.fields}>
        <Form control={control} name="Title">
          <TextInput required label={t('title.label')} placeholder={t('title.placeholder')} />
        </Form>
        <Form control={control} name="OrderTypeId">
          <Picker
            required
            label={t('type.label')}
            placeholder={t(types.length ? 'type.placeholder.selectType' : 'type.placeholder.missingTypes')}
            values={types}
            disabled={!types.length}
          />
        </Form>
        {isShown('ORDER_WORK_TYPE') && (
          <Form control={control} name="WorkTypeId">
            <Picker
              required={isRequired('ORDER_WORK_TYPE') && workTypes.length > 0}
              label={t('workType.label')}
              values={workTypes}
            />
          </Form>
        )}
        {isShown('PRIORITY') && (
          <Form control={control} name="PriorityId">
            <Picker
              required={isRequired('PRIORITY') && priorities.length > 0}
              label={t('priority.label')}
              values={priorities}
            />
          </Form>
        )}
        {isShown('START_DATE') && (
          <Form control={control} name="StartDate" rules={{ deps: 'EndDate' }}>
            <DatePicker showTime required={isRequired('START_DATE')} label={t('startDate.label')} />
          </Form>
        )}
        {isShown('END_DATE') && (
          <Form control={control} name="EndDate" rules={{ deps: 'StartDate' }}>
            <DatePicker showTime required={isRequired('END_DATE')} label={t('endDate.label')} />
          </Form>
        )}
        {definitions.map(definition => {
          // The key does two jobs: it identifies the element for React, which is why it is kept
          // out of the spread, and it finds the field's entry in the settings.
          const { key, ...field } = getExtensionFieldPayload(definition);
          // A definition without an entry in the settings has no IsVisible and so isn't drawn. A
          // mandatory one is marked as required only if `canBeFilled` agrees.
          const { IsVisible, IsMandatory } = settings?.ExtensionField?.[key] ?? {};
          return (
            IsVisible && (
              <ExtensionFieldInput
                key={key}
                {...field}
                control={control as AnyControl}
                required={IsMandatory && canBeFilled(definition)}
              />
            )
          );
        })}
        {isShown('DESCRIPTION') && (
          <Form control={control} name="Description">
            <TextArea
              required={isRequired('DESCRIPTION')}
              label={t('description.label')}
              placeholder={t('description.placeholder')}
            />
          </Form>
        )}
        {settings?.HasDirectProcessing && (
          <Form control={control} name="hasDirectProcessing">
            <Checkbox label={t('hasDirectProcessing')} />
          </Form>
        )}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { paddingVertical: 12 },
  fields: { gap: 20, paddingTop: 8 },
});
