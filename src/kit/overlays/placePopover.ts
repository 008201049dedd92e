import type { ViewStyle } from 'react-native';
import type { Frame } from '~/headless/overlays/useAnchored';

const MIN_WIDTH = 300;
/** A picker's list then ends right below the text of a row, so that it can be seen to fade. */
export const MAX_HEIGHT = 240;
/** The least distance between a pop-over and the right and bottom edges of its layer. */
const MARGIN = 8;

/**
 * A pop-over begins at its anchor's left edge and a third of its height above it; on Windows it doesn't
 * cover the anchor. It opens upwards only where it doesn't fit below and has more room above. It never leaves the layer.
 */
export function placePopover(
  anchor: Frame,
  layer: Frame,
  contentHeight: number,
  isWindows: boolean,
): ViewStyle {
  const width = Math.min(Math.max(anchor.width, MIN_WIDTH), layer.width);
  const left = getLeft(anchor, layer.width, width, isWindows);
  const below = layer.height - anchor.y;
  const start = isWindows ? anchor.y : anchor.y - anchor.height / 3;
  if (below < anchor.y && contentHeight > below)
    return { left, width, bottom: layer.height - start, maxHeight: Math.min(MAX_HEIGHT, start) };
  const top = clamp(isWindows ? anchor.y + anchor.height : start, 0, layer.height - contentHeight - MARGIN);
  return { left, width, top, maxHeight: MAX_HEIGHT };
}

function getLeft(anchor: Frame, layerWidth: number, width: number, isWindows: boolean) {
  if (!isWindows || anchor.x + width < layerWidth) return clamp(anchor.x, 0, layerWidth - width - MARGIN);
  return anchor.x > width ? anchor.x - width : (layerWidth - width) / 2;
}

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most));
