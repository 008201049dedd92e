import { useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { useDialogFocus, useEscape } from '~/device/focus/dialogFocus';
import { usePressElsewhere } from '~/device/pressElsewhere';

/** The unfolded actions of a floating button. They take the keyboard focus. Escape folds them again, and so does a press elsewhere. */
export function Unfolded({ onClose, style, ...rest }: ViewProps & { onClose: () => void }) {
  const ref = useRef<View>(null);
  useDialogFocus(ref, { liesOverAll: false });
  useEscape(ref, onClose);
  usePressElsewhere(ref, onClose);
  return (
    <View
      {...rest}
      dataSet={{ unfolded: '' }}
      ref={ref}
      role="group"
      tabIndex={-1}
      style={[{ outlineWidth: 0 }, style]}
    />
  );
}
