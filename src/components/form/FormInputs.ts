/*
 * Collects the inputs that a form can use in one object, so a form gets them through a single
 * import. The same collection, as a type, determines which properties `Form` accepts.
 */
import { ImagePicker } from '../media/ImagePicker';
import { Signature } from '../media/Signature';
import { AssetPicker } from './AssetPicker';
import { Checkbox } from './Checkbox';
import { DatePicker } from './DatePicker';
import { Form } from './Form';
import { GroupPicker } from './GroupPicker';
import { NumberInput } from './NumberInput';
import { Picker } from './Picker';
import { RadioSelect } from './RadioSelect';
import { Search } from './Search';
import { StockInput } from './StockInput';
import { SuggestionPicker } from './SuggestionPicker';
import { TagInput } from './TagInput';
import { TextArea } from './TextArea';
import { TextInput } from './TextInput';
import { TimePicker } from './TimePicker';
import { UnitInput } from './UnitInput';

/**
 * `Form` stays out of this object: its own properties are derived from the type below, which would
 * otherwise depend on itself.
 */
const inputs = {
  AssetPicker,
  Checkbox,
  DatePicker,
  GroupPicker,
  ImagePicker,
  NumberInput,
  Picker,
  RadioSelect,
  Search,
  Signature,
  StockInput,
  SuggestionPicker,
  TagInput,
  TextArea,
  TextInput,
  TimePicker,
  UnitInput,
};

/**
 * An input added above widens what `Form` accepts.
 */
export type Inputs = typeof inputs;

/** All inputs of forms, and `Form`, which binds one of them to a field. */
export const FormInputs = { ...inputs, Form };
