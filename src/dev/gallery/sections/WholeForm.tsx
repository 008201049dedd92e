/*
 * Binds inputs of two libraries to one form, checks them against a schema on saving and prints the
 * saved values as JSON. The app's inputs are wrapped in Form, which gets the control and a name;
 * the kit's Field variants get only a name and rely on the FormProvider around them. Each name has
 * to match a key of defaultValues and, if the field is checked, one of the schema.
 */
import { useState } from 'react';
import { FormProvider } from 'react-hook-form';
import { Button } from '~/components';
import { FormInputs, schemaBuilder, useForm } from '~/components/form';
import {
  Checkbox,
  DatePicker,
  Picker,
  Radio,
  Repeater,
  Text,
  TextArea,
  TextInput,
  TimePicker,
  View,
} from '~/kit';

/**
 * The kit's inputs are imported under names such as TextInput and Picker, so the app's inputs of
 * the same names are reached through FormInputs instead.
 */
const { Form, GroupPicker, RadioSelect, TagInput, UnitInput } = FormInputs;

/**
 * The shape that the app's pickers take; toOption below makes the one for the kit's checkboxes and
 * radios.
 */
const toItem = (title: string) => ({ key: title, value: title, title });
const toOption = (label: string) => ({ label, value: label });
/**
 * Builds an entry for the GroupPicker: a text by language and, for a group, the entries within it
 * as Codes. Leaks is a group of Oil and Water, while Other has no Codes and stands alone.
 */
const labelled = (Text: string, Codes?: object[]) => ({ Descriptions: [{ Language: 'EN', Text }], Codes });

const required = (label: string) => schemaBuilder.string().required().label(label);
/**
 * Fields without a rule here, such as Pressure or Note, may stay empty. Confirmed has to be true,
 * as false is a value as well. The required prop of an input is set separately from its rule, so
 * change the two together.
 */
const schema = schemaBuilder.object({
  Title: required('Title'),
  Duration: schemaBuilder.number().time('Duration').required(),
  Part: required('Part'),
  Damage: schemaBuilder.object().required().label('Damage'),
  Found: schemaBuilder.number().required().label('Found'),
  Confirmed: schemaBuilder.boolean().isTrue().label('Confirmed'),
  Repaired: required('Repaired'),
  SerialNumber: required('Serial number'),
  Result: required('Result'),
});
/**
 * Reset returns to these values. Each suits its input: an array where several values can be held,
 * null for the Damage object. State starts with a choice made, which has to be one of the values
 * of its RadioSelect. Confirmed starts as false, so an untouched form can't be saved.
 */
const defaultValues = {
  Title: '',
  Duration: '',
  Pressure: '',
  Tags: [],
  Part: '',
  Tools: [],
  Damage: null,
  Found: '',
  Began: '',
  State: 'In order',
  Confirmed: false,
  Note: '',
  SerialNumber: '',
  Cause: '',
  Repaired: '',
  Took: 0,
  Checks: [],
  Result: '',
  Readings: [],
  Remark: '',
};

/** A form with every input: first those of the app, then those of the kit. */
export default function WholeForm() {
  const form = useForm({ schema, defaultValues });
  // Undefined until the first save that succeeds. handleSubmit calls setSaved only with values
  // that passed the schema, so a failed attempt leaves the earlier result on the screen, and so
  // does Reset.
  const [saved, setSaved] = useState<object>();
  const { control } = form;
  // For Damage, onMapValue decides what is stored: the key, and the text of the parent as group.
  // Oil is stored with the group Leaks. Other has no parent, so its group is undefined, and
  // JSON.stringify leaves it out of the printed result.
  return (
    <FormProvider {...form}>
      <View style={{ gap: 20, padding: 16, backgroundColor: 'white' }}>
        <Form control={control} name="Title">
          <FormInputs.TextInput label="Title" required />
        </Form>
        <Form control={control} name="Duration">
          <FormInputs.NumberInput label="Duration" required unit="min" />
        </Form>
        <Form control={control} name="Pressure">
          <UnitInput label="Pressure" unit="bar" hint="1 to 3" />
        </Form>
        <Form control={control} name="Tags">
          <TagInput label="Tags" />
        </Form>
        <Form control={control} name="Part">
          <FormInputs.Picker
            label="Part"
            required
            allowSearch
            placeholder="Search..."
            values={['Filter', 'Pump', 'Valve'].map(toItem)}
          />
        </Form>
        <Form control={control} name="Tools">
          <FormInputs.Picker label="Tools" isMultiSelect values={['Pliers', 'Ladder', 'Lamp'].map(toItem)} />
        </Form>
        <Form control={control} name="Damage">
          <GroupPicker
            label="Damage"
            required
            keyId="key"
            placeholder="Select a value ..."
            values={[labelled('Leaks', [labelled('Oil'), labelled('Water')]), labelled('Other')]}
            onMapValue={({ key, value }) => ({ key, group: value.parent?.Descriptions?.[0]?.Text })}
          />
        </Form>
        <Form control={control} name="Found">
          <FormInputs.DatePicker label="Found" required />
        </Form>
        <Form control={control} name="Began">
          <FormInputs.TimePicker label="Began" />
        </Form>
        <Form control={control} name="State">
          <RadioSelect values={['In order', 'Faulty'].map(toItem)} />
        </Form>
        <Form control={control} name="Confirmed">
          <FormInputs.Checkbox label="Confirmed" />
        </Form>
        <Form control={control} name="Note">
          <FormInputs.TextArea label="Note" />
        </Form>
        <TextInput.Field name="SerialNumber" label="Serial number" required mask="AA-9999" />
        <Picker.Field name="Cause" label="Cause" autoClose data={['Wear', 'Dirt', 'Frost']} />
        <DatePicker.Field name="Repaired" label="Repaired" required />
        <TimePicker.Field name="Took" label="Took" type="duration" />
        <Checkbox.Field name="Checks" label="Checks" options={['Cleaned', 'Tested'].map(toOption)} />
        <Radio.Field name="Result" label="Result" required options={['Repaired', 'Replaced'].map(toOption)} />
        <Repeater.Field name="Readings">
          <TextInput label="Meter" />
          <TextInput label="Reading" type="number" />
        </Repeater.Field>
        <TextArea.Field name="Remark" label="Remark" />
        <View style={{ flexDirection: 'row', gap: 12 }}>
          <Button label="Save" onPress={form.handleSubmit(setSaved)} />
          <Button type="outlined" label="Reset" onPress={() => form.reset()} />
        </View>
        {saved && (
          <Text typography="body2" testID="saved">
            {JSON.stringify(saved, null, 2)}
          </Text>
        )}
      </View>
    </FormProvider>
  );
}
