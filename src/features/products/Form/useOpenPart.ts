import { useNavigationState } from '@react-navigation/native';

interface OpenPart {
  /** The key of the row of a part in stock. */
  rowKey?: string;
  /** A unit with a serial number of its own. */
  componentId?: string;
  /** A part that is described by a form. */
  productId?: string;
}

/** The part whose screen is open beside the calling list. */
export const useOpenPart = () =>
  useNavigationState(({ routes, index }): OpenPart => routes[index]?.params ?? none);

const none: OpenPart = {};
