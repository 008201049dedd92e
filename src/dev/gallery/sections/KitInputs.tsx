/*
 * Shows the inputs of the kit by kind and by state, so that they can be tried out. Most of them
 * sit in Kept, which takes a first value and passes props to its child function; the segments show
 * that value and onChange are among them. Inputs outside Kept have a fixed value or none, and show
 * states such as an error, disabled or loading.
 */
import {
  Checkbox,
  DatePicker,
  Picker,
  Radio,
  Repeater,
  SegmentedControl,
  TextArea,
  TextInput,
  TimePicker,
} from '~/kit';
import type { DateValue } from '~/kit/dates/period';
import { Example } from '../Example';
import { Kept } from '../Kept';

/**
 * One label is much longer than the others, which shows how the pickers deal with a text that may
 * not fit.
 */
const parts = [
  { label: 'Filter', value: 'F' },
  { label: 'Pump', value: 'P' },
  { label: 'Dichtungssatz für Umwälzpumpen', value: 'D' },
  { label: 'Valve', value: 'V' },
  { label: 'Sensor', value: 'S' },
];
/**
 * Date.now() counts in milliseconds, so a day is 86,400,000 of them.
 */
const day = 24 * 60 * 60 * 1000;
/**
 * Read once, when the module loads, so that the values and the limits of the date pickers start
 * from the same moment. The first one allows ten days before it and ten days after it.
 */
const today = Date.now();
/**
 * The numbers 1 to 80; the index starts at 0, hence the + 1. These are plain numbers rather than
 * pairs of label and value, and the picker starts at 60, far down the list.
 */
const rooms = Array.from({ length: 80 }, (_, index) => index + 1);
/**
 * Shared by the checkboxes, which hold an array of values, and the radios, which hold a single
 * one. The last option can't be chosen in either.
 */
const states = [
  { label: 'In order', value: 'ok' },
  { label: 'Faulty', value: 'faulty' },
  { label: 'Not checked', value: 'unknown', disabled: true },
];

/**
 * Kept is given its type by hand for the date pickers, because the first value alone would suggest
 * a narrower one: a number for the day, an object for the period. The repeater takes its entries
 * as one flat array, so four values for two inputs read as two groups: Pump with 2, and Valve with
 * an empty quantity.
 */
export default () => (
  <>
    <Example of="Text, by type and mask">
      <Kept of="AB-1234">
        {bound => <TextInput {...bound} label="Serial number" required leftIcon="tag" />}
      </Kept>
      <Kept of="21.5">
        {bound => <TextInput {...bound} type="number" label="Temperature" threshold="XX,X" unit="°C" />}
      </Kept>
      <Kept of="">{bound => <TextInput {...bound} label="Access code" mask="99/99" />}</Kept>
    </Example>
    <Example of="Wrong, disabled, loading">
      <TextInput label="Serial number" required error="Serial number is required" />
      <TextInput label="Serial number" value="AB-1234" disabled />
      <TextInput label="Serial number" loading />
    </Example>
    <Example of="A longer text">
      <Kept of="">{bound => <TextArea {...bound} label="Note" placeholder="What was done?" />}</Kept>
    </Example>
    <Example of="One of a list, or several">
      <Kept of="P">{bound => <Picker {...bound} autoClose label="Part" data={parts} />}</Kept>
      <Kept of={['F', 'D', 'S']}>
        {bound => <Picker {...bound} multiSelect label="Parts" data={parts} />}
      </Kept>
      <Kept of={60}>{bound => <Picker {...bound} label="Room" data={rooms} />}</Kept>
      <Picker label="Part" data={parts} error="Part is required" />
      <Picker label="Part" data={parts} value="V" disabled />
    </Example>
    <Example of="A day, a period, a time, a duration">
      <Kept<DateValue | undefined> of={today}>
        {bound => <DatePicker {...bound} label="Day" minDate={today - 10 * day} maxDate={today + 10 * day} />}
      </Kept>
      <Kept<DateValue | undefined> of={{ start: today, end: today + 3 * day }}>
        {bound => <DatePicker {...bound} label="Period" multiselect />}
      </Kept>
      <Kept of={630}>{bound => <TimePicker {...bound} label="Time" />}</Kept>
      <Kept of={810}>{bound => <TimePicker {...bound} label="Time, 12 hours" is24Hours={false} />}</Kept>
      <Kept of={90}>{bound => <TimePicker {...bound} label="Duration" type="duration" />}</Kept>
      <DatePicker label="Day" required error="Day is required" />
      <TimePicker label="Time" value={630} disabled />
    </Example>
    <Example of="Segments">
      <Kept of={0}>
        {({ value, onChange }) => (
          <SegmentedControl
            items={['Open', 'Done', 'All'].map(title => ({ key: title, title }))}
            index={value}
            onChange={onChange}
          />
        )}
      </Kept>
    </Example>
    <Example of="Boxes, rows and pills">
      <Kept of={['ok']}>{bound => <Checkbox {...bound} label="Checks" required options={states} />}</Kept>
      <Kept of="ok">{bound => <Radio {...bound} label="State" options={states} />}</Kept>
      <Kept of="ok">{bound => <Radio {...bound} radioGroup direction="row" options={states} />}</Kept>
    </Example>
    <Example of="A group that repeats">
      <Kept of={['Pump', '2', 'Valve', '']}>
        {bound => (
          <Repeater {...bound} requiredEntries={[[true, false]]}>
            <TextInput label="Part" />
            <TextInput label="Quantity" type="number" />
          </Repeater>
        )}
      </Kept>
    </Example>
  </>
);
