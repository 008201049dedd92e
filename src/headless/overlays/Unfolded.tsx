import { useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { useDialogFocus, useEscape } from '~/device/focus/dialogFocus';

/** The unfolded actions of a floating button. They take the keyboard focus, and Escape folds them again. */
export function Unfolded({ onClose, style, ...rest }: ViewProps & { onClose: () => void }) {
  const ref = useRef<View>(null);
  useDialogFocus(ref, { liesOverAll: false });
  useEscape(ref, onClose);
  return (
    <View
      {...rest}
      {...({ dataSet: { unfolded: '' } } as object)}
      ref={ref}
      role="group"
      tabIndex={-1}
      style={[{ outlineWidth: 0 }, style]}
    />
  );
}
