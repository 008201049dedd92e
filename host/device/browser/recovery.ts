import { noticeText } from './notices';

const notice = document.createElement('p');
notice.role = 'status';

/** Shows this text on the splash screen, or none. */
export function showNotice(text?: string) {
  notice.textContent = text ?? '';
  if (text) (document.getElementById('splash') ?? document.body).append(notice);
  else notice.remove();
}

const isReachable = () =>
  fetch('/').then(
    ({ ok }) => ok,
    () => false,
  );

let isWaiting = false;

/**
 * Loads the page again, since a part of the app is missing or its host has died before the app could tell the user. If that
 * hasn't helped the last time, the page waits longer and tells the user.
 */
export async function startAgain(): Promise<void> {
  if (isWaiting) return;
  isWaiting = true;
  const isRepeated = Date.now() - Number(sessionStorage.getItem('startedAgain')) < 60_000;
  if (isRepeated) showNotice(noticeText('startsAgain'));
  do await new Promise(resolve => setTimeout(resolve, isRepeated ? 15_000 : 1000));
  while (!(await isReachable()));
  sessionStorage.setItem('startedAgain', `${Date.now()}`);
  location.reload();
}
