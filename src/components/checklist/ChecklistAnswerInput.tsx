/*
 * Picks the input for a checklist question by its type and translates between that input and the
 * stored answer. Stored values are a list of strings, so single inputs get the first one, a
 * multiple choice gets them all, and pictures travel beside the list. Whatever an input reports
 * goes through one of two small adapters to onChange as an AnswerChange. Nothing is kept here: the
 * new answer has to come back through the props.
 */
import { StyleSheet } from 'react-native';
import { PICTURE } from '~/models/checklists/joinAnswers';
import { describeLimits } from '~/models/checklists/limits';
import type { AnswerChange } from '~/models/checklists/storeAnswers';
import { ChecklistTypes } from '~/schema';
import { DatePicker } from '../form/DatePicker';
import { Picker } from '../form/Picker';
import { RadioSelect } from '../form/RadioSelect';
import { TextArea } from '../form/TextArea';
import { TextInput } from '../form/TextInput';
import { UnitInput } from '../form/UnitInput';
import { ImagePicker } from '../media/ImagePicker';
import type { ImageRaw } from '../media/imageRaw';
import { Signature } from '../media/Signature';
import { Text } from '../Text';
import type { ChecklistQuestionProps } from './ChecklistQuestion';

const { SECTION, SINGLE_SELECT, MULTI_SELECT, TEXT, SHORT_TEXT, UPLOAD, DATE, DATE_TIME, NUMBER, SIGNATURE } =
  ChecklistTypes;

/** Up to this number, all options are visible. */
const FEW = 4;

interface Props
  extends Pick<ChecklistQuestionProps, 'question' | 'answer' | 'picture' | 'isLocked' | 'setScrollEnabled'> {
  /**
   * The finished text to show. The question decides whether a wrong value or a missing answer is
   * reported.
   */
  error?: string;
  onChange: (change: AnswerChange) => void;
}

/** The input for the answer to a question, by its kind. */
export function ChecklistAnswerInput({ question, answer, picture, isLocked, onChange, ...props }: Props) {
  const { title, required, type, options, number, validation } = question;
  // An unanswered question gives an empty list, and so an empty string for the inputs that take a
  // single value.
  const values = answer?.Values ?? [];
  const value = values[0] ?? '';
  // Brings any input's value into the stored form: 5 becomes ['5'], 'a' becomes ['a'], and ['a',
  // 'b'] stays as it is. An emptied text field gives [''], which is a list with one empty string
  // and not an empty list.
  const change = (given: string | string[] | number) => onChange({ Values: [given].flat().map(String) });
  // Only the first picture counts. The values then hold just the PICTURE marker, while the image
  // goes along under its own key. An empty selection clears both, with an explicit null for the
  // picture; changes from the other inputs don't have that key at all.
  const changePicture = ([picture]: ImageRaw[]) =>
    onChange(picture ? { Values: [PICTURE], picture } : { Values: [], picture: null });
  // Shared by all inputs below. The error becomes an object with a message, or undefined when
  // there is no text.
  const input = {
    'aria-label': title,
    required,
    disabled: isLocked,
    error: props.error ? { message: props.error } : undefined,
  };
  // The picture inputs work with lists, although an answer has at most one picture.
  const pictures = picture ? [picture] : [];

  switch (type) {
    case TEXT:
      return <TextArea {...input} value={value} onChange={change} />;
    case SHORT_TEXT:
      return <TextInput {...input} value={value} onChange={change} />;
    case NUMBER:
      return (
        <UnitInput
          {...input}
          value={value}
          unit={number.prefix}
          hint={describeLimits(question)}
          limits={[validation?.lowerLimit, validation?.upperLimit]}
          onChange={change}
        />
      );
    // Both kinds share their inputs, and the number of options decides: four are laid out as radio
    // buttons, a fifth moves them into a picker. A multiple choice needs the whole list as its
    // value, a single choice just the string.
    case SINGLE_SELECT:
    case MULTI_SELECT: {
      const isMultiSelect = type === MULTI_SELECT;
      const choice = { ...input, isMultiSelect, values: options, value: isMultiSelect ? values : value };
      return options.length > FEW ? (
        <Picker {...choice} onChange={change} />
      ) : (
        <RadioSelect {...choice} onChange={change} />
      );
    }
    case DATE:
    case DATE_TIME:
      return <DatePicker {...input} value={value} showTime={type === DATE_TIME} onChange={change} />;
    // Signing needs setScrollEnabled, because a stroke of the finger could otherwise scroll the
    // screen.
    case SIGNATURE:
      return (
        <Signature
          {...input}
          value={pictures}
          setScrollEnabled={props.setScrollEnabled}
          onChange={changePicture}
        />
      );
    case UPLOAD:
      return <ImagePicker {...input} value={pictures} onChange={changePicture} />;
    default:
      // Does not compile if a type of question has no input. The back end may know more types than the app.
      (type) satisfies typeof SECTION;
      return (
        <Text type="body2" color="grey500" style={styles.unknown}>{`Not implemented field: ${type}`}</Text>
      );
  }
}

const styles = StyleSheet.create({ unknown: { paddingVertical: 10 } });
