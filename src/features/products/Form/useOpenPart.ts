import { useNavigationState } from '@react-navigation/native';

interface OpenPart {
  /** The key of the row of a part in stock. */
  rowKey?: string;
  /** A unit with a serial number of its own. */
  componentId?: string;
  /** A part that is described by a form. */
  productId?: string;
}

/**
 * What the caller wants to know of the part whose screen is open beside its list. The caller is only drawn again when
 * this changes.
 */
export const useOpenPart = <Answer>(select: (part: OpenPart) => Answer) =>
  useNavigationState(({ routes, index }) => select(routes[index]?.params ?? {}));
