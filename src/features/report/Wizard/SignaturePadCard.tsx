import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormInputs } from '~/components/form';
import { theme } from '~/components/theme';

const { Signature } = FormInputs;

interface SignaturePadCardProps {
  /** Who signs. */
  label: string;
  /** The signature as a data URL. */
  signature: string;
  onSign: (signature: string) => void;
  /** Hears whether somebody has signed, but the browser could not write it. */
  onIncomplete: (isIncomplete: boolean) => void;
  setScrollEnabled: (isEnabled: boolean) => void;
  /** Shown above the area to sign in. */
  children?: ReactNode;
}

/** An area to sign the report in. */
export const SignaturePadCard = ({ signature, onSign, children, ...pad }: SignaturePadCardProps) => (
  <View style={styles.card}>
    {children}
    <Signature
      {...pad}
      value={signature ? { Attachment: { Data: signature } } : undefined}
      onChange={([drawn]) => onSign(drawn?.base64 ?? '')}
    />
  </View>
);

const styles = StyleSheet.create({
  card: { gap: 24, padding: 16, borderRadius: 6, backgroundColor: theme.colors.white },
});
