import { wasKeyPressed } from '../presses';

/** The elements around a focused one, from the inside out, and which child of each contains it. */
type Place = { around: Element; child: number }[];

const places = new WeakMap<Element, Place>();

function notePlace(element: Element) {
  const place: Place = [];
  for (let inside = element; inside.parentElement; inside = inside.parentElement)
    place.push({ around: inside.parentElement, child: [...inside.parentElement.children].indexOf(inside) });
  places.set(element, place);
}

const CONTROLS = ':is(a[href], button, input, textarea, [tabindex="0"]):not(:disabled, [tabindex="-1"])';

const isInReach = (element: Element) => element.checkVisibility() && !element.closest('[inert]');

/** Screens, dialogs and other parts that get the focus when they open. */
const PARTS = '[tabindex="-1"]:not(button, [aria-hidden="true"])';

/** After a press with a finger or the mouse, the user looks at what is in sight. Only after a key may the focus scroll. */
export const scrollForKeys = (): FocusOptions => ({ preventScroll: !wasKeyPressed() });

/**
 * Focuses the control that stands where a lost one was, or the nearest one before it. If the whole screen is gone, the one
 * that has taken its place gets the focus.
 */
export function focusNear(lost: Element) {
  let isScreenGone = false;
  for (const { around, child } of places.get(lost) ?? []) {
    if (!around.isConnected || !isInReach(around)) {
      isScreenGone ||= around.matches(PARTS);
      continue;
    }
    const screen = isScreenGone && [...around.querySelectorAll<HTMLElement>(PARTS)].find(isInReach);
    if (screen) return screen.focus({ preventScroll: true });
    const controls = [...around.querySelectorAll<HTMLElement>(CONTROLS)].filter(isInReach);
    const rest = [...around.children].slice(child);
    const next = controls.find(control => rest.some(part => part.contains(control))) ?? controls.at(-1);
    if (next) return next.focus(scrollForKeys());
    // A screen or a dialog without any control.
    if (around.matches(PARTS)) return (around as HTMLElement).focus();
  }
}

const isDisabled = (element: Element) => element.matches(':disabled');

/** Some buttons are disabled while they work. They keep the focus if that takes no longer. */
const WORK = 500;

/**
 * Keeps the focus near its place when the focused element is removed or disabled, such as a name's button that removes the
 * name, or the row of a deleted record. Otherwise the browser gives it to the page, from where people who use the keyboard
 * or a screen reader have to begin again.
 */
export function watchLostFocus() {
  let focused: Element | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const note = () => {
    if (document.activeElement === document.body) return;
    focused = document.activeElement;
    if (focused) notePlace(focused);
  };
  const check = (lost: HTMLElement) => {
    const active = document.activeElement;
    if ((active !== document.body && active !== lost) || !wasKeyPressed()) return;
    if (lost.isConnected && !isDisabled(lost)) lost.focus();
    else focusNear(lost);
  };
  const observer = new MutationObserver(() => {
    if (!focused || (focused.isConnected && !isDisabled(focused))) return;
    const lost = focused as HTMLElement;
    focused = null;
    clearTimeout(timer);
    if (lost.isConnected) timer = setTimeout(check, WORK, lost);
    // What has opened or closed may still move the focus by itself, but the next key must find its place.
    else queueMicrotask(() => check(lost));
  });
  observer.observe(document.body, { subtree: true, childList: true, attributeFilter: ['disabled'] });
  // A list may change after one of its rows got the focus, and before a key presses it.
  const types = ['focusin', 'keydown'];
  for (const type of types) addEventListener(type, note, true);
  return () => {
    clearTimeout(timer);
    observer.disconnect();
    for (const type of types) removeEventListener(type, note, true);
  };
}
