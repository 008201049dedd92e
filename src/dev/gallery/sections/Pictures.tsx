/*
 * Shows the inputs for pictures and signatures of the app and of the kit, and a picker that can
 * also scan. What counts as empty differs: the app's inputs start from an empty array, the kit's
 * upload from null and its signature from an empty string.
 */
import { View } from 'react-native';
import { FormInputs } from '~/components/form';
import type { ImageRaw } from '~/components/media/imageRaw';
import type { SignatureValue } from '~/components/media/Signature';
import { theme } from '~/components/theme';
import { Signature as KitSignature, Upload } from '~/kit';
import type { UploadValue } from '~/kit/media/uploadFiles';
import { Example } from '../Example';
import { Kept } from '../Kept';

const { ImagePicker, Picker, Signature } = FormInputs;

/**
 * Key, value and title are the same word, so what is stored for Pump is also what is read on the
 * screen.
 */
const parts = ['Filter', 'Pump', 'Valve'].map(title => ({ key: title, value: title, title }));

/**
 * Kept is given its type by hand where it starts from an empty array or null, since these don't
 * tell what the value will hold later. An empty string is enough to infer a string.
 */
export default () => (
  <View style={{ gap: 24, padding: 16, backgroundColor: theme.colors.white }}>
    <Example of="App: one picture, or up to three">
      <Kept<ImageRaw[]> of={[]}>{bound => <ImagePicker {...bound} />}</Kept>
      <Kept<ImageRaw[]> of={[]}>{bound => <ImagePicker {...bound} label="Damage" maxImageCount={3} />}</Kept>
    </Example>
    <Example of="App: signature">
      <Kept<SignatureValue> of={[]}>{bound => <Signature {...bound} label="Signature" />}</Kept>
    </Example>
    <Example of="Kit: pictures">
      <Kept<UploadValue> of={null}>{bound => <Upload {...bound} allowMultiple label="Pictures" />}</Kept>
      <Upload label="Picture" required error="Picture is required" />
    </Example>
    <Example of="Kit: signature">
      <Kept of="">{bound => <KitSignature {...bound} label="Customer" required />}</Kept>
    </Example>
    <Example of="App: chosen from the list, or by its code">
      <Kept of="">
        {bound => <Picker {...bound} allowScanner label="Part" placeholder="Search..." values={parts} />}
      </Kept>
    </Example>
  </View>
);
