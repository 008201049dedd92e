/*
 * Collects the inputs for forms in one object, adds their types to InputsByName and passes the
 * object to registerInputs, while re-exporting the hooks, types and helpers that screens use with
 * them. The registration runs as a side effect of importing this module, so code that takes inputs
 * from FormInputs should import it from here, as the tests beside it do.
 */
import { ImagePicker } from '../media/ImagePicker';
import { Signature } from '../media/Signature';
import { AssetPicker } from './AssetPicker';
import { Checkbox } from './Checkbox';
import { DatePicker } from './DatePicker';
import { Form } from './Form';
import { registerInputs } from './FormInputs';
import { GroupPicker } from './GroupPicker';
import { NumberInput } from './NumberInput';
import { Picker } from './Picker';
import { RadioSelect } from './RadioSelect';
import { Search } from './Search';
import { SuggestionPicker } from './SuggestionPicker';
import { TagInput } from './TagInput';
import { TextArea } from './TextArea';
import { TextInput } from './TextInput';
import { TimePicker } from './TimePicker';
import { UnitInput } from './UnitInput';

export { dirtyValues } from '~/headless/forms/dirtyValues';
export * as schemaBuilder from '~/headless/forms/schemaBuilder';
export { type AnyControl, useForm } from '~/headless/forms/useForm';
export type { AssetPickerValue } from './AssetPicker';
export { ExtensionFieldInput, getExtensionFieldPayload } from './ExtensionFieldInput';
export { FormFrame } from './FormFrame';
export { FormInputs, registerInputs } from './FormInputs';
export { type InputError, InputFrame } from './InputFrame';
export { ListView } from './ListView';
export type { PickerItem } from './PickerList';
export { ScannerButton } from './ScannerButton';
export { useSaving } from './useSaving';
export { useUnsavedInput } from './useUnsavedInput';

const inputs = {
  AssetPicker,
  Checkbox,
  DatePicker,
  Form,
  GroupPicker,
  ImagePicker,
  NumberInput,
  Picker,
  RadioSelect,
  Search,
  Signature,
  SuggestionPicker,
  TagInput,
  TextArea,
  TextInput,
  TimePicker,
  UnitInput,
};
type Inputs = typeof inputs;

/**
 * Merges the keys of the object above into the interface, so the type checker learns of a new
 * input without a second list.
 */
declare module './FormInputs' {
  interface InputsByName extends Inputs {}
}
registerInputs(inputs);
