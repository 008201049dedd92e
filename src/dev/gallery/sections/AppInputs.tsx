/*
 * Shows the app's form inputs side by side in their various states: filled, empty, required,
 * faulty, loading and disabled. There is no form behind them. One record in the component's state
 * holds the values, and bind connects an input to it by name. A change stores a new record, which
 * renders the inputs again. Inputs that aren't bound have a fixed value or none, and keep it.
 */
import { useState } from 'react';
import { Text, View } from '~/components';
import { FormInputs } from '~/components/form';
import { theme } from '~/components/theme';
import { Example } from '../Example';

const { Checkbox, DatePicker, GroupPicker, Picker, RadioSelect, Search, TagInput } = FormInputs;
const { NumberInput, StockInput, TextArea, TextInput, TimePicker, UnitInput } = FormInputs;

/**
 * Has the shape in which the inputs take an error, and is shared by the examples that show one.
 */
const error = { message: 'this field is required' };
/**
 * Key, value and title are the same string, so what an input stores is the title itself. Titles
 * within one list must therefore differ. toItem('Pump') is chosen by a state of "Pump".
 */
const toItem = (title: string) => ({ key: title, value: title, title });
/**
 * The long German title shows how a picker copes with more text than usual.
 */
const parts = ['Filter', 'Pump', 'Dichtungssatz für Umwälzpumpen', 'Valve', 'Sensor', 'Fan', 'Belt'].map(
  toItem,
);
/**
 * Makes "Room 1" to "Room 80". The picker starts with "Room 60", so its choice lies far down a
 * long list.
 */
const rooms = Array.from({ length: 80 }, (_, index) => toItem(`Room ${index + 1}`));
/**
 * Builds one node of the damage catalogue, with its text in a list of languages and its children
 * in Codes. The parameters are capitalised because they become the property names. Within this
 * function Text is the string, not the imported component.
 */
const labelled = (Text: string, Codes?: object[]) => ({ Descriptions: [{ Language: 'EN', Text }], Codes });
/**
 * Two levels: groups with their codes. "Other" is a group without Codes, so the picker also meets
 * one that has nothing below it.
 */
const damages = [
  labelled('Leaks', [labelled('Oil'), labelled('Water')]),
  labelled('Makes noise', [labelled('Bearing'), labelled('Belt')]),
  labelled('Other'),
];

/**
 * Two inputs with the same name share one value: "missing" is bound to a title and to the quantity
 * of grease, so typing in one shows in the other.
 */
export default function AppInputs() {
  // The values differ in type, such as a string for the temperature, a list for tags, a number for
  // minutes, hence unknown. Names left out here, such as "duration" or "day", start as undefined
  // and show their input empty. The initial record counts for the first render only, so the start
  // time doesn't move on later.
  const [values, setValues] = useState<Record<string, unknown>>({
    title: 'Pump leaks',
    temperature: '21.5',
    tags: ['leak', 'oil'],
    part: 'Pump',
    parts: ['Filter', 'Valve'],
    room: 'Room 60',
    state: 'Faulty',
    checks: ['Cleaned'],
    confirmed: true,
    start: Date.now(),
    minutes: 90,
  });
  // Returns the two props that tie an input to its entry in the record. The cast to never lets the
  // value fit the type of whichever input it is spread into, so the compiler doesn't notice if a
  // name holds the wrong type.
  const bind = (name: string) => ({
    value: values[name] as never,
    // Copies the record of this render and replaces one entry. React needs the new object to
    // notice the change.
    onChange: (value: unknown) => setValues({ ...values, [name]: value }),
  });
  // Kept in a variable because the search uses it in several places: the field's value, the filter
  // for the suggestions and the reset after a choice. Before anything is typed the value is
  // undefined, and as the text "undefined" it matches no part, so there are no suggestions. Typing
  // "pum" leaves "Pump" and "Dichtungssatz für Umwälzpumpen".
  const search = bind('search');
  // In the spreads, props written after bind win over those it returns. The stock's action writes
  // to the same "quantity" entry that its input is bound to, so both act on one value.
  return (
    <View style={{ gap: 24, padding: 16, backgroundColor: theme.colors.white }}>
      <Example of="One line">
        <View style={{ gap: 16, paddingTop: 8 }}>
          <TextInput {...bind('title')} label="Title" required showCount />
          <NumberInput {...bind('duration')} label="Duration" unit="min" />
          <TextInput {...bind('missing')} label="Title" required error={error} />
          <TextInput label="Serial number" value="AB-1234" disabled />
        </View>
      </Example>
      <Example of="On the login's dark ground">
        <View style={{ padding: 16, backgroundColor: theme.colors.secondaryMain }}>
          <TextInput {...bind('user')} isLogin placeholder="Username" />
        </View>
      </Example>
      <Example of="Numbers, tags, several lines">
        <View style={{ gap: 16, paddingTop: 8 }}>
          <UnitInput {...bind('temperature')} label="Temperature" unit="°C" hint="0 to 80" />
          <TagInput {...bind('tags')} label="Tags" />
          <TextArea {...bind('note')} label="Note" showCount />
        </View>
      </Example>
      <Example of="A quantity against the stock">
        <View style={{ gap: 24 }}>
          <StockInput
            {...bind('quantity')}
            label="Shaft seal 20 mm"
            productId="000000000000104711"
            bin="R-07-3"
            threshold={12}
            unit="PC"
            selected
            actionText="remove"
            onActionPress={() => setValues({ ...values, quantity: '' })}
          />
          <StockInput {...bind('missing')} label="Grease" threshold={4.5} unit="KG" error={error} />
          <StockInput label="Filter" value={3} threshold={20} unit="PC" batches={['A', 'B']} />
          <StockInput label="Filter" value={3} disabled />
        </View>
      </Example>
      <Example of="Pickers">
        <View style={{ gap: 16, paddingTop: 8 }}>
          <Picker
            {...bind('part')}
            label="Part"
            required
            allowSearch
            values={parts}
            placeholder="Search..."
          />
          <Picker {...bind('parts')} label="Parts" isMultiSelect values={parts} disabledValues={['Fan']} />
          <Picker {...bind('room')} label="Room" values={rooms} />
          <Picker {...bind('scanned')} label="Part" values={parts} allowScanner placeholder="Select a part" />
          <Picker {...bind('none')} label="Part" values={[]} enableNoValuesLabel error={error} />
          <Picker label="Part" values={parts} loading />
          <Picker label="Part" values={parts} value="Pump" disabled />
          <GroupPicker
            {...bind('damage')}
            label="Damage"
            keyId="key"
            values={damages}
            placeholder="Select a value ..."
          />
        </View>
      </Example>
      <Example of="Dates and times">
        <View style={{ gap: 16, paddingTop: 8 }}>
          <DatePicker {...bind('day')} label="Day" required maxDate={Date.now()} />
          <DatePicker {...bind('start')} label="Day and time" showTime />
          <View style={{ flexDirection: 'row', gap: 16 }}>
            <View style={{ flex: 1 }}>
              <TimePicker {...bind('time')} label="Time" useLocalFormat />
            </View>
            <View style={{ flex: 1 }}>
              <DatePicker {...bind('end')} label="End" error={error} />
            </View>
          </View>
          <TimePicker {...bind('minutes')} label="Duration" />
          <DatePicker label="Day" value={Date.now()} disabled />
        </View>
      </Example>
      <Example of="All in sight" inRow>
        <RadioSelect {...bind('state')} values={['In order', 'Faulty', 'Not checked'].map(toItem)} />
        <RadioSelect
          {...bind('checks')}
          isMultiSelect
          values={[...['Cleaned', 'Tested'].map(toItem), { ...toItem('Sealed by another'), disabled: true }]}
        />
        <View style={{ gap: 24 }}>
          <Checkbox {...bind('confirmed')} label="Confirmed" />
          <Checkbox value label="Disabled" disabled />
        </View>
      </Example>
      <Example of="Search, with suggestions">
        <Search
          value={search.value}
          onChangeText={search.onChange}
          type="outlined"
          label="Part"
          placeholder="Search by name"
          suggestions={parts.filter(({ title }) => title.toLowerCase().includes(String(search.value)))}
          keyExtractor={({ key }) => key}
          suggestionItem={({ title }) => <Text style={{ padding: 12 }}>{title}</Text>}
          onSuggestionSelect={() => search.onChange('')}
        />
      </Example>
    </View>
  );
}
