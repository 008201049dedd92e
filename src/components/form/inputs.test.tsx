/*
 * Runs the form inputs in a real browser and checks what a user sees, hears announced or sends.
 * Small components hold the state: some keep a single value with useState, others put the input
 * into a form made by useForm. Each test draws one with show, acts through page and userEvent, and
 * then reads the page or a list that the callbacks fill. Such lists outlive a single test where
 * they stand outside of it, so those tests have to empty them.
 */
import { type ComponentProps, type ReactElement, useState } from 'react';
import { type FieldValues, useFieldArray } from 'react-hook-form';
import { View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Radio, Text } from '~/kit';
import { ExtensionFieldType } from '~/schema';
import { show } from '~tests/show';
import { Button } from '../Button';
import { type AnyControl, ExtensionFieldInput, FormInputs, schemaBuilder, useForm } from '.';

const {
  Checkbox,
  Form,
  GroupPicker,
  Picker,
  RadioSelect,
  Search,
  TagInput,
  TextArea,
  TextInput,
  TimePicker,
  UnitInput,
} = FormInputs;

function Pressure({ held = '' }) {
  const [value, setValue] = useState(held);
  return <UnitInput label="Pressure" value={value} onChange={setValue} />;
}

// Text that can be read as a number is tidied when the field loses the focus: spaces and leading
// zeros go, and 0.0 becomes 0. Other text stays as typed. The last row guards against a detour
// through String(Number(text)), which would turn 0.0000001 into 1e-7.
test.each([
  ['31 300', '31300'],
  ['1,5,3', '1,5,3'],
  ['ca. 31400', 'ca. 31400'],
  ['0.0', '0'],
  ['007', '7'],
  ['0.0000001', '0.0000001'],
])('a number field left with %j in it holds %j', async (typed, left) => {
  show(<Pressure />);
  const field = page.getByLabelText('Pressure');
  await userEvent.type(field, typed);
  // Nothing moves under the user's fingers.
  await expect.element(field).toHaveValue(typed);
  await userEvent.tab();
  await expect.element(field).toHaveValue(left);
  // The expected error follows from the row itself. Number gives NaN for "1,5,3" and "ca. 31400",
  // so those two rows need the message and aria-invalid, while the other four must have neither.
  const isRead = !Number.isNaN(Number(left));
  await expect.element(field).toHaveAttribute('aria-invalid', String(!isRead));
  expect(page.getByText('Pressure must be a number').elements()).toHaveLength(isRead ? 0 : 1);
});

// The counterpart of the test above: tidying needs an edit. Otherwise merely tabbing through a
// form would turn 12.0 into 12 and change a stored value.
test('a number field that is only passed through keeps its text', async () => {
  show(<Pressure held="12.0" />);
  await userEvent.click(page.getByLabelText('Pressure'));
  await userEvent.tab();
  await expect.element(page.getByLabelText('Pressure')).toHaveValue('12.0');
});

test('a reading shows all of its digits on iPhones and iPads, too', async () => {
  show(<Pressure held="1012.25" />);
  const field = page.getByLabelText('Pressure');
  await expect.element(field).toBeVisible();
  // No browser of the tests knows the property by which the app's styles recognise these devices.
  const style = document.head.appendChild(document.createElement('style'));
  onTestFinished(() => style.remove());
  style.textContent = [...document.styleSheets]
    .flatMap(({ cssRules }) => [...cssRules])
    .filter(rule => rule instanceof CSSSupportsRule)
    .flatMap(({ cssRules }) => Array.from(cssRules, ({ cssText }) => cssText))
    .join('');
  expect(getComputedStyle(field.element()).fontSize).toBe('16px');
  // scrollWidth grows beyond clientWidth as soon as the text is wider than the input, so equal
  // widths mean that no digit is cut off.
  const { scrollWidth, clientWidth } = field.element();
  expect(scrollWidth).toBe(clientWidth);
});

test.each([12, 24])(
  'a reading shows all of its digits beside a long unit and limits, with letters of %i pixels',
  async size => {
    const style = document.head.appendChild(document.createElement('style'));
    onTestFinished(() => style.remove());
    // The rule needs !important to win over the sizes that the components set themselves. It
    // reaches the input as well as the texts around it that have a dir attribute, so all of them
    // grow together.
    style.textContent = `input, [dir] { font-size: ${size}px !important }`;
    const limits = '100,000.5 ≤ x ≤ 1,234,567.89';
    show(<UnitInput label="Flow" value="1234567.891" unit="Cubic metres per hour at 20 °C" hint={limits} />);
    const field = page.getByLabelText('Flow');
    await expect.element(field).toBeVisible();
    const { scrollWidth, clientWidth } = field.element();
    expect(scrollWidth).toBe(clientWidth);
    const box = field.element().closest('[data-field]') as Element;
    const below = page.getByText(limits).element().getBoundingClientRect();
    // The value of an input isn't found by getByText, so the reading must also stand in the page
    // as a text, and that is what gets measured here. The limits have to begin below it and still
    // end inside the box of the field.
    expect(below.top).toBeGreaterThan(page.getByText('1234567.891').element().getBoundingClientRect().bottom);
    expect(below.bottom).toBeLessThan(box.getBoundingClientRect().bottom);
  },
);

// The text arrives in one piece, as if pasted, and must lead to a single call with both new tags.
// The closing semicolon and Enter may add neither an empty tag nor a second call.
test('pasted tags stay apart, and separators alone are none', async () => {
  const sent: string[][] = [];
  show(<TagInput label="Tags" value="a" onChange={tags => sent.push(tags)} />);
  await page.getByLabelText('Tags').fill('b; c');
  await userEvent.keyboard(';{Enter}');
  expect(sent).toEqual([['a', 'b', 'c']]);
});

test('numbers with a comma are single tags', async () => {
  const sent: string[][] = [];
  // The comma is missing from these separators, so it can be part of a number. The space ends
  // "1,5" and the semicolon ends the next one, from which the x has been dropped because it
  // doesn't fit the pattern: "2x,25" becomes "2,25".
  const numbers = { pattern: /^\d+,?\d*$/, separators: /[;\s]/ };
  show(<TagInput label="Diameters" value="3" {...numbers} onChange={tags => sent.push(tags)} />);
  await userEvent.type(page.getByLabelText('Diameters'), '1,5 2x,25;');
  // Both lists begin with 3 alone, since the test never hands the new tags back as the value.
  expect(sent).toEqual([
    ['3', '1,5'],
    ['3', '2,25'],
  ]);
});

function Recipients({ onNext }: { onNext: (tags: string[]) => void }) {
  // The press passes on the tags of the latest drawing. It therefore only includes a typed text if
  // leaving the field has added the tag, and React has drawn it, before onPress runs.
  const [tags, setTags] = useState<string[]>([]);
  return (
    <View style={{ width: 220 }}>
      <TagInput label="Recipients" value={tags} onChange={setTags} />
      <Button label="Next" onPress={() => onNext(tags)} />
    </View>
  );
}

test('a button below a field for tags is pressed with the typed tag, though that makes the field higher', async () => {
  const sent: string[][] = [];
  show(<Recipients onNext={tags => sent.push(tags)} />);
  // No Enter follows, so the text is still unfinished when the button is clicked. In a box of 220
  // pixels the new tag makes the field higher and pushes the button down in the middle of that
  // click, which must count all the same.
  await userEvent.type(page.getByLabelText('Recipients'), 'kim.larsen@a.example');
  await userEvent.click(page.getByRole('button', { name: 'Next' }));
  expect(sent).toEqual([['kim.larsen@a.example']]);
});

/**
 * Key, value and title differ on purpose: Filter has the key K2 and the value 2. A test can thus
 * tell which of the three a picker searches, stores or shows.
 */
const parts = ['Pump', 'Valve', 'Filter'].map((title, index) => ({
  key: `K${index}`,
  value: `${index}`,
  title,
}));

function Part() {
  const [value, setValue] = useState<string | string[]>('1');
  return (
    <Picker
      label="Part"
      allowSearch
      value={value}
      onChange={setValue}
      values={parts}
      disabledValues={['2']}
    />
  );
}

test('a closed picker tells its value; its list is searched by title and key', async () => {
  show(<Part />);
  await page.getByRole('combobox', { name: 'Part Valve' }).click();
  await expect.element(page.getByRole('textbox', { name: 'Search' })).toHaveFocus();
  // The small k also finds the key K2, whose title is Filter. That item has the value 2, which is
  // disabled, so it is still listed but marked as such. Replacing the 2 by 0 leaves K0, and Enter
  // then chooses Pump.
  await userEvent.keyboard('k2');
  const options = page.getByRole('option');
  await expect.element(options).toHaveTextContent('Filter');
  await expect.element(options).toHaveAttribute('aria-disabled', 'true');
  await userEvent.keyboard('{Backspace}0{ArrowDown}{Enter}');
  await expect.element(page.getByRole('combobox', { name: 'Part Pump' })).toBeVisible();
});

const priorities = ['Urgent', 'High', 'Normal', 'Low'];

function Priority() {
  const [value, setValue] = useState<string | string[]>('');
  // Only value and title tell these items apart. A list that used the key alone to identify its
  // entries would mix them up or draw some of them twice.
  const values = priorities.map(title => ({ key: 'PriorityId', value: title, title }));
  return <Picker label="Priority" value={value} onChange={setValue} values={values} />;
}

test('a list whose items all have the same key shows each of them once, also after a choice', async () => {
  show(<Priority />);
  const options = page.getByRole('option');
  // The second round opens the list with High already chosen, which is when entries could be
  // repeated or lost. Comparing the whole array checks the order and the number as well.
  for (const choice of ['High', 'Low']) {
    await page.getByRole('combobox').click();
    await expect.poll(() => options.elements().map(option => option.ariaLabel)).toEqual(priorities);
    await options.getByText(choice).click();
  }
});

test('Enter leaves the focus in a field, unless it closes the on-screen keyboard', async () => {
  show(<TextInput label="Room" value="101" />);
  const field = page.getByLabelText('Room');
  await field.click();
  await userEvent.keyboard('{Enter}');
  // Focus that is lost a little later would escape an immediate check, as the field still has it
  // right after the key press. The pause gives such a change time to happen.
  await new Promise(resolve => setTimeout(resolve, 100));
  await expect.element(field).toHaveFocus();

  // Some browsers make the whole window smaller, and others only its visible part.
  await page.viewport(innerWidth, innerHeight - 200);
  await userEvent.keyboard('{Enter}');
  await expect.element(field).not.toHaveFocus();
  // The window is already 200 pixels lower here, so adding them to the present innerHeight brings
  // back the first height.
  await page.viewport(innerWidth, innerHeight + 200);

  const viewport = window.visualViewport as VisualViewport;
  // Now the window keeps its size and only the visible part reports half of it. A mocked getter
  // fires no event, so the resize has to be dispatched by hand for listeners to notice.
  vi.spyOn(viewport, 'height', 'get').mockReturnValue(innerHeight / 2);
  onTestFinished(() => void vi.restoreAllMocks());
  viewport.dispatchEvent(new Event('resize'));
  await field.click();
  await userEvent.keyboard('{Enter}');
  await expect.element(field).not.toHaveFocus();
});

function Rooms() {
  const [rooms, setRooms] = useState<string[]>([]);
  return <TagInput label="Rooms" value={rooms} onChange={setRooms} />;
}

test('Enter adds a text to a list or removes it, and the next one can be typed at once', async () => {
  show(<Rooms />);
  const field = page.getByRole('textbox', { name: 'Rooms' });
  await field.click();
  // After three tags, Shift and Tab move the focus back to the button that removes the last one,
  // and Enter presses it. Room 103 only ends up in the field if the focus returns there by itself.
  await userEvent.keyboard(
    'Room 101{Enter}Room 102{Enter}Room 201{Enter}{Shift>}{Tab}{/Shift}{Enter}Room 103',
  );
  await expect.element(field).toHaveValue('Room 103');
  const tags = page
    .getByRole('button')
    .elements()
    .map(tag => tag.ariaLabel);
  // Room 103 is missing here because it is still an unfinished text, without a button to remove
  // it.
  expect(tags).toEqual(['Remove Room 101', 'Remove Room 102']);
});

const manyParts = Array.from({ length: 40 }, (_, place) => `Part ${place}`);
const toItem = (title: string) => ({ key: title, value: title, title });

test.each([
  ['times', <TimePicker key="" label="Start" value={3 * 60 + 25} />],
  ['parts', <Picker key="" value="Part 3" values={manyParts.map(toItem)} />],
])('a list of %s fades neither at the chosen entry nor at one with the focus', async (_, field) => {
  show(field);
  await page.getByRole('combobox').click();
  /** How far an entry is from the upper or lower edge of its list. */
  const getDistance = (entry: Element | null, edge: 'top' | 'bottom') => {
    // If there is no entry, or it is outside of a listbox, the distance is 0. That fails both
    // checks below, so a missing element can't pass for a visible one.
    const [inner, outer] = [entry, entry?.closest('[role=listbox]')].map(box => box?.getBoundingClientRect());
    return inner && outer ? Math.abs(inner[edge] - outer[edge]) : 0;
  };
  // Collects the distances that are wrong: below 48 pixels the chosen entry lies in the faded
  // edge, and above 100 the list hasn't scrolled to it. An entry 60 pixels from the top is left
  // out, one at 30 is reported.
  const findHidden = () =>
    page
      .getByRole('option', { selected: true })
      .elements()
      .map(entry => getDistance(entry, 'top'))
      .filter(distance => distance < 48 || distance > 100);
  // Without a chosen entry the list of wrong distances would be empty too, and the next check
  // would pass too early. A time has one chosen entry for the hour and one for the minutes, hence
  // first().
  await expect.element(page.getByRole('option', { selected: true }).first()).toBeVisible();
  await expect.poll(findHidden).toEqual([]);
  // Repeats the key 16 times and then releases it, which carries the focus down far enough for the
  // lower edge to matter.
  await userEvent.keyboard('{ArrowDown>16/}');
  expect(getDistance(document.activeElement, 'bottom')).toBeGreaterThanOrEqual(48);
});

/**
 * An output element has the role status, so a test can read the raw value there, next to the time
 * that the combobox shows.
 */
function Time({ step, held = 13 * 60 + 25 }: { step?: number; held?: number }) {
  const [value, setValue] = useState(held);
  return (
    <>
      <TimePicker label="Start" step={step} value={value} onChange={setValue} />
      <output>{value}</output>
    </>
  );
}

test.each([1, 5])('a chosen hour is a full one, and minutes in steps of %i begin at 00 again', async step => {
  show(<Time step={step} />);
  await page.getByRole('combobox').click();
  const minutes = page.getByRole('listbox', { name: 'Minutes' });
  // The second time it is the hour that is chosen already.
  for (const _ of [1, 2]) {
    // The minutes must have been scrolled down first, to 25 in the first round and to 35 in the
    // second. Only then does a scrollTop of 0 further down prove that choosing the hour moved the
    // list back.
    await expect.poll(() => minutes.element().scrollTop).toBeGreaterThan(0);
    await page.getByRole('listbox', { name: 'Hours' }).getByRole('option', { name: '07' }).click();
    await expect.element(page.getByRole('combobox', { name: 'Start 07:00' })).toBeVisible();
    await expect.element(minutes.getByRole('option', { selected: true })).toHaveTextContent('00');
    await expect.poll(() => minutes.element().scrollTop).toBe(0);
    await minutes.getByRole('option', { name: '35' }).click();
    await expect.element(page.getByRole('combobox', { name: 'Start 07:35' })).toBeVisible();
  }
});

// The moments fit a zone that is one hour ahead of UTC in winter and two in summer. In spring
// 02:30 is skipped, so the result is 02:30 on the day before, or 01:30 in UTC. In autumn 02:30
// comes twice, at 00:30 and 01:30 in UTC, and the expected one is the later, on the same side of
// the change as the time held.
test.each([
  ['doesn’t have', '2026-03-29T12:05Z', '2026-03-28T01:30Z'],
  ['has twice', '2026-10-25T01:05Z', '2026-10-25T01:30Z'],
])('a time can be chosen that its day %s', async (_, held, chosen) => {
  show(<Time held={Date.parse(held)} />);
  await page.getByRole('combobox').click();
  for (const [list, name] of [
    ['Hours', '02'],
    ['Minutes', '30'],
  ])
    await page.getByRole('listbox', { name: list }).getByRole('option', { name }).click();
  await expect.element(page.getByRole('combobox', { name: 'Start 02:30' })).toBeVisible();
  await expect.element(page.getByRole('status')).toHaveTextContent(String(Date.parse(chosen)));
});

test('a time without a value is zero, and its minutes are offered in steps', async () => {
  const change = vi.fn();
  show(
    <>
      <TimePicker label="Time" step={5} onChange={change} />
      <TimePicker label="Break" value="" />
    </>,
  );
  const options = (list: string, name?: string) =>
    page.getByRole('listbox', { name: list }).getByRole('option', { name });
  await page.getByRole('combobox', { name: 'Time' }).click();
  for (const list of ['Hours', 'Minutes'])
    await expect.element(options(list, '00')).toHaveAttribute('aria-selected', 'true');
  const getMinutes = () =>
    options('Minutes')
      .elements()
      .map(({ textContent }) => Number(textContent));
  await expect.poll(getMinutes).toEqual([0, 5, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55]);
  await options('Minutes', '35').click();
  // toTimeString answers local time. The value must therefore be a moment that reads 00:35 in the
  // zone of the browser, which a plain 35 minutes since the epoch would do only where the local
  // time equals UTC.
  expect(new Date(change.mock.lastCall?.[0]).toTimeString()).toMatch(/^00:35/);
  // Closes the first list, so that the name Hours finds just the one of the second picker.
  await userEvent.keyboard('{Escape}');

  await page.getByRole('combobox', { name: 'Break' }).click();
  // An empty text differs from a missing value: here the list opens without a chosen hour.
  await expect.element(options('Hours', '00')).toHaveAttribute('aria-selected', 'false');
});

test('a list that takes several answers has boxes to tick', async () => {
  show(
    <>
      <Checkbox label="Pump" value={false} />
      <RadioSelect isMultiSelect values={parts} />
      <RadioSelect values={parts} />
    </>,
  );
  // The icon is a part of the text.
  const getText = (role: 'checkbox' | 'radio', place = 0) =>
    page.getByRole(role, { name: 'Pump' }).nth(place).element().textContent;
  await expect.element(page.getByRole('radio').first()).toBeVisible();
  // Place 0 is the Checkbox and place 1 the option of the multiple choice. Equal text means the
  // same icon in both, and the next line makes sure that a single choice has another one.
  expect(getText('checkbox', 1)).toBe(getText('checkbox'));
  expect(getText('radio')).not.toBe(getText('checkbox'));
});

test('a choice with round marks tells that it is required', async () => {
  show(
    <>
      <RadioSelect aria-label="Pump" required values={parts} />
      <Radio label="Valve" required options={parts} />
    </>,
  );
  for (const name of ['Pump', 'Valve'])
    await expect.element(page.getByRole('radiogroup', { name })).toHaveAttribute('aria-required', 'true');
});

/** A form with one input. It shows whether the input counts as touched. */
function Bound({ children }: { children: ReactElement<object> }) {
  // The type includes null because the reset below puts it there, as a record without a value
  // would.
  const { control, formState, reset } = useForm({ defaultValues: { Part: 'Pump' as string | null } });
  return (
    <>
      <Form control={control} name="Part">
        {children}
      </Form>
      <Text onPress={() => reset({ Part: null })}>Reset</Text>
      <output>{formState.touchedFields.Part ? 'touched' : 'new'}</output>
    </>
  );
}

// React leaves the old text in an input whose value turns null. These inputs therefore have to
// make an empty text of it, or Pump would stay on the screen.
test.each([
  ['TextInput', <TextInput key="" label="Part" />],
  ['TextArea', <TextArea key="" label="Part" />],
  ['UnitInput', <UnitInput key="" label="Part" />],
  ['Search', <Search key="" label="Part" />],
])('%s is empty after a reset to null', async (_, input) => {
  show(<Bound>{input}</Bound>);
  await expect.element(page.getByLabelText('Part')).toHaveValue('Pump');
  await page.getByText('Reset').click();
  await expect.element(page.getByLabelText('Part')).toHaveValue('');
});

// Nothing is chosen in the two pickers, and the group even has no entries. So it must be leaving
// the input that marks it, not a change of its value.
test.each([
  ['RadioSelect', 'radio', <RadioSelect key="" values={parts} />],
  ['Picker', 'combobox', <Picker key="" values={parts} fullScreen={false} />],
  ['GroupPicker', 'combobox', <GroupPicker key="" keyId="key" values={[{ Descriptions: [] }]} />],
] as const)('%s counts as touched once it is left', async (_, role, input) => {
  show(<Bound>{input}</Bound>);
  await page.getByRole(role).first().click();
  await userEvent.keyboard('{Escape}{Tab}');
  await expect.element(page.getByRole('status')).toHaveTextContent('touched');
});

test.each([
  ['below it', { x: 200, y: 800 }],
  ['beside the arrow', { x: 200, y: 25 }],
])('on a phone, a press %s closes a list and keeps what was chosen', async (_, position) => {
  show(
    <Bound>
      <Picker isMultiSelect values={parts} />
    </Bound>,
  );
  await page.getByRole('combobox').click();
  const list = page.getByRole('listbox');
  // With several answers allowed, the list stays open after this choice. It is the press outside
  // that has to close it, without undoing the choice.
  await list.getByText('Valve').click();
  await expect.element(page.getByRole('option', { selected: true })).toBeVisible();
  await page.getByRole('dialog').click({ position });
  await expect.element(list).not.toBeInTheDocument();
  // The focus returns to the field, and yet it counts as touched: closing the list is enough here,
  // without a Tab as in the test above.
  await expect.element(page.getByRole('combobox', { name: 'Valve' })).toHaveFocus();
  await expect.element(page.getByRole('status')).toHaveTextContent('touched');
});

const Duration = schemaBuilder.number().time('Duration').required();
/**
 * Both schemas share Duration, which makes the number 1.5 of the text "1,5". Only this one asks
 * for a title, so changing to the other must remove that error and nothing else.
 */
const strict = schemaBuilder.object({ Title: schemaBuilder.string().required(), Duration });
const lax = schemaBuilder.object({ Duration });

/** An input that several forms could use. */
const Title = ({ control }: { control: AnyControl }) => (
  <Form control={control} name="Title">
    <TextInput label="Title" />
  </Form>
);

/**
 * Filled by the submit handler and polled by the test. It stays undefined as long as the schema
 * rejects the form.
 */
let minutes: number | undefined;

function Changing() {
  const { control, formState, handleSubmit, updateSchema } = useForm({
    schema: strict,
    defaultValues: { Title: '', Duration: '1,5' },
  });
  // @ts-expect-error The duration would stay a text.
  const _loosen = () => updateSchema(schemaBuilder.object({}));
  const save = handleSubmit(({ Title, Duration }) => {
    // @ts-expect-error The schema has made a number of it.
    Duration satisfies string;
    Title satisfies string;
    minutes = Duration;
  });
  return (
    <>
      <Title control={control} />
      {/* @ts-expect-error No input has such a property. */}
      <Form control={control} name="Duration" lable="Duration">
        <TextInput />
      </Form>
      {/* @ts-expect-error The form has no such field. */}
      <Form control={control} name="Duraton" label="Duration">
        <TextInput />
      </Form>
      <Text onPress={save}>Save</Text>
      <Text onPress={() => updateSchema(lax)}>{formState.isValid ? 'valid' : 'not valid'}</Text>
    </>
  );
}

test('a new schema judges the form at once, and what is submitted has its types', async () => {
  show(<Changing />);
  await page.getByText('Save').click();
  await expect.element(page.getByText('Title is required')).toBeVisible();
  await page.getByText('not valid').click();
  // A plain "valid" would also match "not valid", which contains it.
  await expect.element(page.getByText(/^valid$/)).toBeVisible();
  await expect.element(page.getByText('Title is required')).not.toBeInTheDocument();
  await page.getByText('Save').click();
  await expect.poll(() => minutes).toBe(1.5);
});

test('neither the first letter nor an error moves what stands below a long text', async () => {
  const draw = (props: ComponentProps<typeof TextArea>) => (
    <View>
      <TextArea {...props} label="Note" showCount />
      <Text>Below</Text>
    </View>
  );
  const update = show(draw({}));
  const below = page.getByText('Below');
  await expect.element(below).toBeVisible();
  // The position with an empty field is the measure for both rounds. Room for the count and for
  // the error has to be kept from the start, or the text below would jump when they appear.
  const place = below.element().getBoundingClientRect().y;
  for (const [props, text] of [
    [{ value: 'Seal' }, '4'],
    [{ error: { message: 'missing' } }, 'Missing'],
  ] as const) {
    update(draw(props));
    // The count for Seal is 4. With exact, capitals matter too, so the message "missing" must be
    // shown as "Missing".
    await expect.element(page.getByText(text, { exact: true })).toBeVisible();
    expect(below.element().getBoundingClientRect().y).toBe(place);
  }
});

const sent: unknown[] = [];

/** A form with a field for numbers that a customer has defined. */
function Counted({ schema }: { schema?: typeof strict }) {
  // Title and Duration already satisfy the strict schema, which says nothing about extensions.
  // Whatever holds the form back is thus the check of the number field itself, and it has to work
  // with and without a schema.
  const { control, handleSubmit } = useForm<FieldValues>({
    schema,
    defaultValues: { Title: 'Pump', Duration: '5', extensions: { Floor: '', Old: 'n/a' } },
  });
  return (
    <>
      {['Floor', 'Old'].map(name => (
        <ExtensionFieldInput
          key={name}
          control={control}
          name={`extensions.${name}`}
          label={name}
          type={ExtensionFieldType.NUMBER}
        />
      ))}
      <Text onPress={handleSubmit(values => sent.push(values.extensions))}>Save</Text>
    </>
  );
}

test.each([
  ['with', strict],
  ['without', undefined],
])('a form %s a schema waits until a typed text is a number', async (_, schema) => {
  show(<Counted schema={schema} />);
  const field = page.getByLabelText('Floor');
  await field.fill('1 200 or so');
  await page.getByText('Save').click();
  await expect.element(page.getByText('Floor must be a number')).toBeVisible();
  await expect.element(field).toHaveValue('1 200 or so');
  // This also relies on the row before having emptied the shared list, which splice(0) does
  // further down.
  expect(sent).toEqual([]);
  await field.fill('1 200');
  await page.getByText('Save').click();
  // What the office has written stays.
  await expect.poll(() => sent.splice(0)).toEqual([{ Floor: '1200', Old: 'n/a' }]);
});

/** A form with the fields of a customer, which can belong to the entry of a list. Two of them have a value. */
function Owned({ entry = '' }) {
  // Stored values are lists, even for a single text such as Colour. Room and Tools have none, so
  // emptying them again must count the same as never having had a value.
  const extensions = { Colour: ['red'], Parts: ['lid', 'seal'] };
  const { control, formState } = useForm<FieldValues>({
    defaultValues: { extensions, list: [{ extensions }] },
  });
  // The result isn't used. The call makes list a field array of the form, which is the situation
  // that the row with list.0. is about.
  useFieldArray({ control: control as AnyControl, name: 'list' });
  const { TEXT, MULTI_SELECTION } = ExtensionFieldType;
  const types = { Colour: TEXT, Room: TEXT, Tools: MULTI_SELECTION, Parts: MULTI_SELECTION };
  const values = ['lid', 'seal'].map(Text => ({ Value: [{ Language: 'EN', Text }] }));
  return (
    <>
      <Text>{formState.isDirty ? 'edited' : 'as before'}</Text>
      {Object.entries(types).map(([label, type]) => (
        <ExtensionFieldInput
          key={label}
          label={label}
          type={type}
          values={values}
          control={control as AnyControl}
          name={`${entry}extensions.${label}`}
        />
      ))}
    </>
  );
}

// Each row holds an edit and its undoing as functions, since they can only run once the form is
// drawn. Parts begins with lid and seal: the first tick takes lid out and the second puts it back,
// which must leave no difference. The optional prefix ends with a dot because it is put directly
// before the name of the field.
test.each<[string, () => Promise<void>, () => Promise<void>, entry?: string]>([
  ['a text', () => page.getByLabelText('Room').fill('Attic'), () => page.getByLabelText('Room').fill('')],
  [
    'a stored text',
    () => page.getByLabelText('Colour').fill('blue'),
    () => page.getByLabelText('Colour').fill('red'),
  ],
  ['several choices', () => tick('Tools', 'seal'), () => tick('Tools', 'seal')],
  ['stored choices', () => tick('Parts', 'lid'), () => tick('Parts', 'lid')],
  ['choices for an entry', () => tick('Tools', 'lid'), () => tick('Tools', 'lid'), 'list.0.'],
])('undoing %s in a customer’s own field leaves nothing to save', async (_, edit, undo, entry) => {
  show(<Owned entry={entry} />);
  await edit();
  await expect.element(page.getByText('edited')).toBeVisible();
  await undo();
  await expect.element(page.getByText('as before')).toBeVisible();
});

async function tick(field: string, option: string) {
  await page.getByRole('combobox', { name: field }).click();
  await page.getByRole('option', { name: option }).click();
  // A list with several answers stays open after a choice. Closing it lets the next call open it
  // again with the same click on the combobox.
  await userEvent.keyboard('{Escape}');
}
