/** Opens a web page, a mail, a call or a map outside the app. False when the address leads nowhere. */
export function openLink(address: string): boolean {
  if (!URL.canParse(address) || /^(javascript|data|blob):$/.test(new URL(address).protocol)) return false;
  window.open(address, '_blank', 'noopener');
  return true;
}
