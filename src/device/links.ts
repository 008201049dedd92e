import { openUnasked } from './pageExit';

/** Addresses that the app may open: web pages, mails, calls, messages and maps. */
const openSchemes = ['http:', 'https:', 'mailto:', 'tel:', 'sms:', 'geo:', 'maps:'];

/** Addresses that could run code or read files as the app. They are never opened. */
const unsafeSchemes = ['javascript:', 'data:', 'blob:', 'file:', 'filesystem:'];

/**
 * The 0 in "+49 (0)40 123" and "+49 (040) 123", with all before it. It is only dialled within the country, in place of the
 * country's code. In Italy, San Marino, the Vatican, Ivory Coast, Benin and Congo-Brazzaville it belongs to the number, so there
 * it stays. In "+38 (044) 123" it is the end of Ukraine's code, +380, and in "+88 (02) 123" that of Bangladesh's, +880.
 */
const homeZero =
  /^((?:tel|sms):[^\d?]*(?:\+|00)(?!39|378|379|225|229|242|[38]8\D)[1-9]\d{0,2}(?:%20|[^\d?])*)(?:\(0\)|(\()0)/i;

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
