import { openUnasked } from './pageExit';

/** Addresses that the app may open: web pages, mails, calls, messages and maps. */
const openSchemes = ['http:', 'https:', 'mailto:', 'tel:', 'sms:', 'geo:', 'maps:'];

/** Addresses that could run code or read files as the app. They are never opened. */
const unsafeSchemes = ['javascript:', 'data:', 'blob:', 'file:', 'filesystem:'];

/**
 * Countries in whose numbers the 0 belongs to the number: Italy, San Marino, the Vatican, Ivory Coast, Burkina Faso, Benin,
 * Congo-Brazzaville and Tajikistan.
 */
const keepsZero = '39|378|379|225|226|229|242|992';

/**
 * Digits that are no country's code until a 0 follows: "+38 (044) 123" is a number in Ukraine, +380, and "+4 (0722) 123" one in
 * Romania, +40.
 */
const needsZero = String.raw`(?:[2-689]|2[1-689]|3[578]|42|5[09]|6[7-9]|8[035789]|9[679])\D`;

/**
 * The 0 in "+49 (0)40 123" and "+49 (040) 123", with all before it. It is only dialled within the country, in place of the
 * country's code.
 */
const homeZero = new RegExp(
  String.raw`^((?:tel|sms):[^\d?]*(?:\+|00)(?!${keepsZero}|${needsZero})[1-9]\d{0,2}(?:%20|[^\d?])*)(?:\(0\)|(\()0)`,
  'i',
);

/**
 * Opens an address outside the app. Answers false if this isn't allowed. If the address was made from a template in the
 * office's settings, it may also have the template's scheme, such as that of another app.
 */
export function openLink(address: string, template = ''): boolean {
  const scheme = schemeOf(address);
  const isAllowed = openSchemes.includes(scheme) || (scheme === schemeOf(template) && scheme !== '');
  if (!isAllowed || unsafeSchemes.includes(scheme)) return false;
  const wanted = address.replace(homeZero, '$1$2');
  if (opensTab(scheme)) window.open(wanted, '_blank', 'noopener');
  else openUnasked(wanted);
  return true;
}

/**
 * Other programs need no tab, and Firefox and Safari would leave it empty. Chromium closes it again. There it is useful,
 * since the program for mails may be a web page, which would take the place of the app.
 */
const opensTab = (scheme: string) => /^https?:$/.test(scheme) || 'userAgentData' in navigator;

/** Some browsers take a blank in the name of a server, though no server can be called that. */
const hasServer = (address: string) => !/^https?:\/*[^/?#]*\s/i.test(address.trim());

const schemeOf = (address: string) =>
  URL.canParse(address) && hasServer(address) ? new URL(address).protocol : '';
