/*
 * Shows one input for each extension field type, all bound to a single form. The definitions are
 * built once, when the module loads: type, property id and title are paired by their position, and
 * a type past the fourth title is shown under its own name.
 */
import { View } from 'react-native';
import { ExtensionFieldInput, getExtensionFieldPayload, useForm } from '~/components/form';
import { ExtensionFieldIdEnum, ExtensionFieldType, type RecordOf } from '~/schema';

const text = (Text: string) => [{ Language: 'EN', Text }];

/** Each customer defines fields like these. */
const definitions = Object.values(ExtensionFieldType).map(
  (Type, index): RecordOf<'ExtensionField'> => ({
    ExtensionFieldId: Type,
    Property: Object.values(ExtensionFieldIdEnum)[index],
    Type,
    Title: text(['Access', 'Floor', 'Contract', 'Keys'][index] ?? Type),
    Values: ['By effort', 'Full service'].map(value => ({ Value: text(value) })),
  }),
);

export default function ExtensionFields() {
  const { control } = useForm({ defaultValues: { extensions: {} } });
  return (
    <View style={{ gap: 20, padding: 16, backgroundColor: 'white' }}>
      {definitions.map(definition => {
        // React takes key only as a prop of its own and warns when it comes in with a spread, so
        // it is split off from the other props here.
        const { key, ...field } = getExtensionFieldPayload(definition);
        return <ExtensionFieldInput key={key} {...field} control={control} />;
      })}
    </View>
  );
}
