import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { afterMoment } from '~/headless/afterMoment';
import { Icon } from './Icon';
import { Spinner } from './Spinner';

interface Props extends ComponentProps<typeof Icon> {
  isBusy: boolean;
  spinnerColor?: string;
}

/** The icon of a button. If the button's work takes a moment, a spinner replaces it. */
export const BusyIcon = ({ isBusy, spinnerColor, style, size = 20, ...icon }: Props) => (
  <View style={style}>
    <Icon {...icon} size={size} style={isBusy && styles.faded} />
    {isBusy && (
      <Spinner size={size} {...(spinnerColor && { color: spinnerColor })} style={StyleSheet.absoluteFill} />
    )}
  </View>
);

const styles = StyleSheet.create({ faded: afterMoment({ opacity: 0 }) });
