import { getGlobalT } from '~/i18n';
import { ToldError } from './helpers/errors';

/** Its message names the address. */
export class AddressError extends ToldError {}

export const isWebAddress = (address = '') =>
  URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);

/** Answers an address from the office's settings. Throws an `AddressError` unless it leads to a web page. */
export function toWebAddress(address = ''): string {
  if (isWebAddress(address)) return address;
  throw new AddressError(getGlobalT()('screens:Links.error.subtitle', { url: address }));
}
