/** What the app may hand to the device: web pages, mails, calls, messages and maps. */
const openSchemes = ['http:', 'https:', 'mailto:', 'tel:', 'sms:', 'geo:', 'maps:'];

/** These run code or read files in the app's own name, whoever asks for them. */
const unsafeSchemes = ['javascript:', 'data:', 'blob:', 'file:', 'filesystem:'];

/**
 * Opens an address outside the app, and answers false when the app may not open it. An address that was made from a
 * template of the office's settings may also have the template's own scheme, such as that of another app.
 */
export function openLink(address: string, template = ''): boolean {
  const scheme = schemeOf(address);
  const isAllowed = openSchemes.includes(scheme) || (scheme === schemeOf(template) && scheme !== '');
  if (!isAllowed || unsafeSchemes.includes(scheme)) return false;
  window.open(address, '_blank', 'noopener');
  return true;
}

const schemeOf = (address: string) => (URL.canParse(address) ? new URL(address).protocol : '');
