/** `signed-in.html` uses the same name. */
const NAME = 'signedIn';

/** How many milliseconds an answer counts for the next start. Whoever starts the app a day later must not be in as its last user. */
const PATIENCE = 10 * 60_000;

/** What the app knows of a visit to the identity provider's page when it begins. The answer must match it. */
export interface BegunVisit {
  /** The address of the user who wants to log in. */
  email: string;
  /** Created for this visit, so that answers to earlier visits are refused. */
  nonce: string;
  /** Whether the visit renews the login of somebody who is logged in. */
  isRenewal: boolean;
}

/** A visit with the address to which the provider has returned. */
export interface ReturnedVisit extends BegunVisit {
  address: string;
}

/** A visit as it waits for the next start. `signed-in.html` adds the address. */
interface NotedVisit extends BegunVisit {
  address?: string;
  /** When it no longer counts, in milliseconds since 1970. */
  end: number;
  /** Earlier versions of the app marked a renewal with it. The app can be updated during a visit. */
  subject?: string;
}

/**
 * Whether a page can't be shown inside the app. Most identity providers refuse to be in a frame, or get no cookies there. Native web
 * views are no frames, so a native version of this answers false.
 */
export const needsWindow = (address: string) => new URL(address).origin !== location.origin;

let opened: Window | null = null;

/**
 * Opens the identity provider's page in a window. Only call this while the user presses something, or browsers refuse it.
 * Where no window opens, this answers false, and the whole page has to go there and come back. Some browsers inside other apps do
 * that by themselves.
 */
export function openSignIn(address: string, { email, nonce, isRenewal }: BegunVisit): boolean {
  const noted: NotedVisit = { email, nonce, isRenewal, end: Date.now() + PATIENCE };
  try {
    localStorage.setItem(NAME, JSON.stringify(noted));
  } catch {
    // The browser can't store it. A window answers nevertheless, as long as this page is open.
  }
  if (opened && !opened.closed) {
    opened.focus();
    return true;
  }
  // A page on an iPhone's home screen hears nothing from its windows.
  opened = (navigator as { standalone?: boolean }).standalone ? null : window.open(address);
  return opened !== null;
}

/**
 * Calls the listener with the address to which the provider has returned. The window may be that of an earlier page, which the phone
 * has ended meanwhile. The answered function stops this.
 */
export function watchSignIn(listener: (address: string) => void) {
  const channel = new BroadcastChannel(NAME);
  channel.onmessage = ({ data }) => listener(data);
  return () => channel.close();
}

/** Closes the window. An answer that comes nevertheless is not kept. */
export function endSignIn() {
  opened?.close();
  opened = null;
  localStorage.removeItem(NAME);
}

/**
 * Answers how the last visit has ended, if the app has started again meanwhile. Nobody finds that a second time. A visit without an
 * answer goes on waiting. But one for a login ends once somebody is logged in, and one for a renewal with the logout. Pass the
 * address if the page has heard it, since it may not have arrived in the storage yet.
 */
export function takeReturned(purpose: 'login' | 'renewal', heard?: string): ReturnedVisit | undefined {
  const noted: NotedVisit | null = JSON.parse(localStorage.getItem(NAME) ?? 'null');
  const isRenewal = noted?.isRenewal ?? Boolean(noted?.subject);
  const isWaiting = noted && isRenewal === (purpose === 'renewal') && Date.now() < noted.end;
  const address = heard ?? noted?.address;
  if (isWaiting && !address) return undefined;
  localStorage.removeItem(NAME);
  return isWaiting && address ? { ...noted, address } : undefined;
}
