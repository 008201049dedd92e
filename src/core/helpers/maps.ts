import { isComputer, isIosDevice } from '~/device/deviceInfo';
import { getPlatform } from '~/device/launch';
import { openLink } from '~/device/links';
import type { RecordOf } from '~/schema';
import { store } from '../store';

type Address = RecordOf<'Address'>;
interface Position {
  latitude?: number | string;
  longitude?: number | string;
}

/** The address in one line: Main Street 5, Springfield, Utopia, 12345 */
export function getAddress(address: Address | undefined): string {
  const { Street, HouseNumber, City, Country, PostalCode } = address ?? {};
  return [
    Street && `${Street}${HouseNumber ? ` ${HouseNumber}` : ''},`,
    City && ` ${City},`,
    Country && ` ${Country},`,
    PostalCode && ` ${PostalCode}`,
  ]
    .filter(Boolean)
    .join('');
}

/** Opens the device's map application at the order's position or address. */
export function openNavigation(orderId: string) {
  const { orders, address } = store.getState();
  const { Latitude, Longitude, AddressId = '' } = orders.byId[orderId] ?? {};
  return openNavigatorApp({ latitude: Latitude, longitude: Longitude }, address[AddressId]);
}

export const openNavigatorApp = (position: Position, address: Address | undefined) =>
  openLink(getMapLink(position, address));

/** The link that opens the map application. Without a position it searches for the address. */
export function getMapLink({ latitude, longitude }: Position, address: Address = {}): string {
  const isKnown = (value: unknown) => value !== undefined && value !== null && value !== '';
  // Some back ends send 0 and 0 for an unknown position.
  const isPlace = isKnown(latitude) && isKnown(longitude) && (latitude || longitude);
  const position = isPlace ? `${latitude},${longitude}` : '';
  const label = [address.Street, address.City, address.Country].filter(Boolean).join(', ');
  const text = encode(position ? label : getAddress(address));
  const platform = isIosDevice() ? 'ios' : getPlatform();
  if (platform === 'ios') return `maps:0,0?q=${text.replaceAll('%20', '+')}${position && `@${position}`}`;
  // The host of browsers calls computers Android, too.
  if (platform === 'android' && !isComputer()) return `geo:0,0?q=${position ? `${position}(${text})` : text}`;
  return `${webMap}${position || text}`;
}

/**
 * Brackets are escaped, too, since they enclose the label in Android's links. Half a sign, which a text can end with that
 * was cut to a length, can't be part of a link.
 */
const encode = (text: string) =>
  encodeURIComponent(text.replace(/\p{Surrogate}/gu, ''))
    .replaceAll('(', '%28')
    .replaceAll(')', '%29');

/** For devices without a map application. */
const webMap = 'https://www.google.com/maps/search/?api=1&query=';
