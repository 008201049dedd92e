import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { Button, type ButtonProps } from '../Button';

interface Props extends ButtonProps {
  /** Receives the text of each scanned code. */
  onDataReceived: (code: string) => void;
  size?: number;
}

/** Opens the camera to scan a code. */
export function ScannerButton({ onDataReceived, size = 22, ...rest }: Props) {
  const { navigate } = useNavigation();
  return (
    <Button
      type="text"
      color="grey500"
      icon="qr-code-scanner"
      iconSize={size}
      aria-label="QR"
      {...rest}
      onPress={() => navigate(ERoute.CAMERA, { onDataReceived, mode: 'barcode' })}
    />
  );
}
