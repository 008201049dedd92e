import { noticeLanguage, noticeText } from './notices';

const notice = document.createElement('p');
notice.role = 'status';
notice.lang = noticeLanguage;

/** Shows a text on the splash screen. */
export function showNotice(text: string) {
  notice.textContent = text;
  (document.getElementById('splash') ?? document.body).append(notice);
}

let waiting: Promise<boolean> | undefined;

/** Removes the text, unless it still tells that the page starts again. */
export function removeNotice() {
  if (!waiting) notice.remove();
}

/**
 * Loads the page again, since a part of the app is missing, or its host can't start or has died. The first time this takes only
 * a moment. Then the page tells the user, with the reason if there is one, and tries again every ten seconds.
 *
 * Answers false if the app shows, at once or by then: the user may be typing, and the app can ask.
 */
export function startAgain(reason?: string): Promise<boolean> {
  waiting ??= load(reason).finally(() => {
    waiting = undefined;
  });
  return waiting;
}

async function load(reason?: string): Promise<boolean> {
  let isRepeated = Date.now() - Number(sessionStorage.getItem('startedAgain')) < 60_000;
  while (isStarting()) {
    if (isRepeated) showNotice(`${noticeText('startsAgain')}${reason ? ` (${reason})` : ''}`);
    await new Promise(resolve => setTimeout(resolve, isRepeated ? 10_000 : 1000));
    isRepeated = true;
    if (!(await isReachable()) || !isStarting()) continue;
    try {
      sessionStorage.setItem('startedAgain', `${Date.now()}`);
    } catch {
      // The browser can't store it. The next page then tries again after a second, without telling the user.
    }
    location.reload();
    return true;
  }
  return false;
}

/** Whether the splash screen still hides the app. */
const isStarting = () => document.getElementById('splash') !== null;

/** Whether the server answers. Without a limit, a request that a bad line has swallowed would never end. */
const isReachable = () =>
  fetch('/', { signal: AbortSignal.timeout(30_000) }).then(
    ({ ok }) => ok,
    () => false,
  );
