/** `signed-in.html` uses the same name for the answer. */
const NAME = 'signedIn';

/** What the answer to a visit of the identity provider's page must match. */
export interface Expected {
  /** The address of the user who wants to log in. */
  email: string;
  /** Created for this visit, so that answers to earlier visits are refused. */
  nonce: string;
  /** The provider's id of the user. Set if the visit renews a login. */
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
export function openSignIn(address: string, { email, nonce, subject }: Expected): boolean {
  if (opened && !opened.closed) {
    opened.focus();
    return true;
  }
  try {
    localStorage.setItem(NAME, JSON.stringify({ email, nonce, subject }));
  } catch {
    // The browser can't store it. A window answers nevertheless.
  }
  // A page on an iPhone's home screen hears nothing from its windows.
  opened = (navigator as { standalone?: boolean }).standalone ? null : window.open(address);
  return opened !== null;
}

/** Calls the listener with the address to which the provider has returned. The answered function ends the visit. */
export function watchSignIn(listener: (address: string) => void) {
  const channel = new BroadcastChannel(NAME);
  channel.onmessage = ({ data }) => listener(data);
  return () => {
    channel.close();
    opened?.close();
    opened = null;
    takeReturned();
  };
}

/** A visit for which the whole page has gone to the provider, with the address to which that has returned. */
export interface ReturnedVisit extends Expected {
  address: string;
}

/** Answers how the last visit has ended, if this page was away for it. Nobody finds that a second time. */
export function takeReturned(): ReturnedVisit | undefined {
  const [address, expected] = [sessionStorage.getItem(NAME), localStorage.getItem(NAME)];
  sessionStorage.removeItem(NAME);
  localStorage.removeItem(NAME);
  return address && expected ? { ...JSON.parse(expected), address } : undefined;
}
