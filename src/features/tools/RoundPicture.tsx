import { Image, StyleSheet, View } from 'react-native';
import { theme } from '~/components/theme';
import { stripBase64 } from '~/core/helpers/files';

interface RoundPictureProps {
  /** A data URL. One without content leaves the frame empty. */
  source?: string;
  size: number;
}

/** A picture beside the name of what it shows. */
export const RoundPicture = ({ source = '', size }: RoundPictureProps) => (
  <View aria-hidden style={[styles.frame, { width: size, height: size, borderRadius: size / 2 }]}>
    {!!stripBase64(source) && <Image source={{ uri: source }} style={StyleSheet.absoluteFill} />}
  </View>
);

const styles = StyleSheet.create({
  frame: { overflow: 'hidden', backgroundColor: theme.colors.grey200 },
});
