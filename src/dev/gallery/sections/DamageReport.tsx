import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, KeyboardAwareScrollView, Text } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { FormInputs, schemaBuilder, useForm, useSaving } from '~/components/form';

const { Checkbox, Form, NumberInput, Picker, TextArea, TextInput, UnitInput } = FormInputs;
const { number, object, string } = schemaBuilder;

const causes = ['Wear', 'Frost', 'Wrong use'].map(title => ({ key: title, value: title, title }));

const schema = object({
  Title: string().trim().required().label('Title'),
  Cause: string().required().label('Cause'),
  Duration: number().time('Breakdown duration'),
  Temperature: number().min(-40).max(120).required().label('Temperature'),
});

/** An example of a form screen. The schema decides what is submitted, the default values what the inputs start with. */
export default function DamageReport() {
  const [saved, setSaved] = useState('');
  const { control, formState, handleSubmit, reset } = useForm({
    schema,
    defaultValues: { Title: '', Cause: '', Duration: '', Temperature: '', Note: '', IsSafe: false },
  });
  const save = useSaving(formState.isDirty);
  /** In the app this is an effect. It rejects if nothing is stored, and tells the user why. */
  const write = async (report: object) => setSaved(JSON.stringify(report));
  // A screen leaves the last argument out, and closes. Here the form stays and is empty again.
  const submit = handleSubmit(report => save(write(report), undefined, () => reset()));

  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView>
        <Card title="Damage" dir="column" style={styles.card}>
          <View style={styles.fields}>
            <Form control={control} name="Title">
              <TextInput label="Title" required />
            </Form>
            <Form control={control} name="Cause">
              <Picker label="Cause" required values={causes} placeholder="Select a cause" />
            </Form>
            <Form control={control} name="Duration">
              <NumberInput label="Breakdown duration" unit="min" />
            </Form>
            <Form control={control} name="Temperature">
              <UnitInput label="Temperature" required unit="°C" hint="-40 to 120" />
            </Form>
            <Form control={control} name="Note">
              <TextArea label="Note" showCount />
            </Form>
            <Form control={control} name="IsSafe">
              <Checkbox label="Made safe" />
            </Form>
          </View>
          <Text type="caption">{saved}</Text>
        </Card>
      </KeyboardAwareScrollView>
      <ActionFooter onSubmit={submit} onCancel={() => reset()} loading={formState.isSubmitting} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { height: 700, overflow: 'hidden' },
  card: { margin: 12 },
  fields: { gap: 20, paddingTop: 8 },
});
