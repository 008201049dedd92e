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

/** Shows in the device's map application where the order is. */
export function openNavigation(orderId: string) {
  const { orders, address } = store.getState();
  const { Latitude, Longitude, AddressId = '' } = orders.byId[orderId] ?? {};
  return openNavigatorApp({ latitude: Latitude, longitude: Longitude }, address[AddressId]);
}

export const openNavigatorApp = (position: Position, address: Address | undefined) =>
  openLink(getMapLink(position, address));

/** What the map application is opened with. Without a position it searches for the address. */
export function getMapLink({ latitude, longitude }: Position, address: Address = {}): string {
  const isKnown = (value: unknown) => value !== undefined && value !== null && value !== '';
  const position = isKnown(latitude) && isKnown(longitude) ? `${latitude},${longitude}` : '';
  const label = [address.Street, address.City, address.Country].filter(Boolean).join(', ');
  const text = encode(position ? label : getAddress(address));
  switch (getPlatform()) {
    case 'ios':
      return `maps:0,0?q=${text.replaceAll('%20', '+')}${position && `@${position}`}`;
    case 'android':
      return `geo:0,0?q=${position ? `${position}(${text})` : text}`;
    default:
      return `${webMap}${position || text}`;
  }
}

/** Brackets enclose the label on Android. */
const encode = (text: string) => encodeURIComponent(text).replaceAll('(', '%28').replaceAll(')', '%29');

/** For devices that have no map application of their own. */
const webMap = 'https://www.google.com/maps/search/?api=1&query=';
