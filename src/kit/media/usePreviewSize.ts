import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { useDimensions } from '~/hooks/useDimensions';

/** The room for a picture in a sheet. */
export const getPreviewDimensions = (width: number, height: number) => ({
  height: height - 180,
  width: width - 30,
});

/** The room for a picture below the sheet's row of buttons, which gets `onLayout`. */
export function usePreviewSize() {
  const window = useDimensions();
  const [row, setRow] = useState(0);
  return {
    size: getPreviewDimensions((window.isTablet && row) || window.width, window.height),
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => setRow(nativeEvent.layout.width),
  };
}
