import { noticeText } from './notices';

const notice = document.createElement('p');
notice.role = 'status';

/** Shows a text on the splash screen. */
export function showNotice(text: string) {
  notice.textContent = text;
  (document.getElementById('splash') ?? document.body).append(notice);
}

let isWaiting = false;

/** Removes the text, unless it still tells that the page starts again. */
export const removeNotice = () => isWaiting || notice.remove();

const isReachable = () =>
  fetch('/').then(
    ({ ok }) => ok,
    () => false,
  );

/**
 * Loads the page again, since a part of the app is missing, or its host can't start or has died. The first time this takes only
 * a moment. Then the page tells the user, with the reason if there is one, and tries again every ten seconds.
 */
export async function startAgain(reason?: string): Promise<void> {
  if (isWaiting) return;
  isWaiting = true;
  let isRepeated = Date.now() - Number(sessionStorage.getItem('startedAgain')) < 60_000;
  do {
    if (isRepeated) showNotice(`${noticeText('startsAgain')}${reason ? ` (${reason})` : ''}`);
    await new Promise(resolve => setTimeout(resolve, isRepeated ? 10_000 : 1000));
    isRepeated = true;
  } while (!(await isReachable()));
  sessionStorage.setItem('startedAgain', `${Date.now()}`);
  location.reload();
}
