import { StyleSheet, View } from 'react-native';
import { Row, Text } from '~/components';
import { FormInputs } from '~/components/form';
import { theme } from '~/components/theme';

const { Signature, TextInput } = FormInputs;

interface SignaturePadCardProps {
  /** Who signs: "Customer:" */
  label: string;
  name: string;
  /** Without this the name can't be changed. */
  onChangeName?: (name: string) => void;
  /** The signature as a data URL. */
  signature: string;
  onSign: (signature: string) => void;
  setScrollEnabled: (isEnabled: boolean) => void;
}

/** The name of somebody who signs the report, above the area to sign in. */
export function SignaturePadCard({ label, name, onChangeName, signature, ...pad }: SignaturePadCardProps) {
  const { onSign, setScrollEnabled } = pad;
  return (
    <View style={styles.card}>
      <Row style={styles.signer}>
        <Text type="body2">{label}</Text>
        {onChangeName ? (
          <View style={styles.name}>
            <TextInput aria-label={label} value={name} onChangeText={onChangeName} />
          </View>
        ) : (
          <Text>{name}</Text>
        )}
      </Row>
      <Signature
        value={signature ? { Attachment: { Data: signature } } : undefined}
        onChange={([drawn]) => onSign(drawn?.base64 ?? '')}
        setScrollEnabled={setScrollEnabled}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 12, padding: 12, borderRadius: 6, backgroundColor: theme.colors.white },
  signer: { gap: 10 },
  name: { flex: 1 },
});
