import type { ViewStyle } from 'react-native';
import type { Frame } from '~/headless/overlays/useAnchored';

export const CustomPortalPosition = {
  AUTO: 'AUTO',
  BOTTOM_RIGHT: 'BOTTOM_RIGHT',
  BOTTOM_LEFT: 'BOTTOM_LEFT',
  TOP_LEFT: 'TOP_LEFT',
  TOP_RIGHT: 'TOP_RIGHT',
  FULL_FRAME: 'FULL_FRAME',
  TOP_FULL: 'TOP_FULL',
} as const;
export type CustomPortalPosition = (typeof CustomPortalPosition)[keyof typeof CustomPortalPosition];

interface Wanted {
  position: CustomPortalPosition;
  maxHeight: number;
  maxWidth?: number;
  minWidth?: number;
  /** It may lie over its anchor. */
  coversAnchor?: boolean;
}

/**
 * The position of a pop-over in its layer: below or above its anchor, aligned with the anchor's left or right edge. If it
 * doesn't fit below but has more room above, it opens above, and the other way round. If it fits on neither side, as on a
 * phone that is held sideways, it may cover its anchor. It then stands at its side, or leaves visible what it can of it.
 */
export function placePortal(
  { position, maxHeight, maxWidth = Number.POSITIVE_INFINITY, minWidth = 0, coversAnchor = false }: Wanted,
  anchor: Frame,
  layer: Frame,
  contentHeight: number,
): ViewStyle {
  const isAuto = position === 'AUTO';
  const above = anchor.y - 8;
  const below = layer.height - (anchor.y + anchor.height + 4);
  const wantsBelow = isAuto ? layer.height - anchor.y >= anchor.y : !position.startsWith('TOP');
  const height = Math.min(contentHeight, maxHeight);
  const isBelow = wantsBelow ? height <= below || below >= above : height > above && below > above;
  /** The content can only be measured while it has its full height. */
  const getMaxHeight = (room: number) => (contentHeight ? Math.min(maxHeight, room) : maxHeight);
  const beside = isBelow
    ? { top: layer.height - below, maxHeight: getMaxHeight(below) }
    : { bottom: layer.height - above, maxHeight: getMaxHeight(above) };
  const fitsNowhere = coversAnchor && height > Math.max(above, below);
  const lowest = Math.max(0, layer.height - height);

  const width = Math.max(anchor.width, minWidth);
  // What is wider than its anchor moves away from the edge of the screen.
  const keepInside = (edge: number) => Math.max(0, Math.min(edge, layer.width - width));
  const left = keepInside(anchor.x);
  const right = keepInside(layer.width - anchor.x - anchor.width);
  const isLeft = isAuto ? layer.width - anchor.x >= anchor.x : !position.endsWith('RIGHT');
  const asWide = isAuto || position === 'FULL_FRAME' || position === 'TOP_FULL';

  if (fitsNowhere && asWide) {
    const end = anchor.x + anchor.width;
    const drawn = Math.min(width, maxWidth);
    const free = [end + 4, anchor.x - 4 - drawn].find(edge => edge >= 0 && edge + drawn <= layer.width);
    return {
      top: free === undefined && above > below ? 0 : lowest,
      maxHeight: getMaxHeight(layer.height),
      // The text of a field stands at its left.
      left: free ?? Math.max(0, end - drawn),
      width: drawn,
    };
  }
  return {
    ...(fitsNowhere ? { top: lowest, maxHeight: getMaxHeight(layer.height) } : beside),
    ...(isLeft ? { left } : { right }),
    ...(asWide && { width }),
    minWidth,
    maxWidth: Math.min(maxWidth, layer.width - (isLeft ? left : right)),
  };
}
