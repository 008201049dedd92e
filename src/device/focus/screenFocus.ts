import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { wasKeyPressed } from '../presses';
import { noteOpener, openers, returnFocus } from './dialogFocus';
import { isTextField } from './fields';

/** Whether the focus follows what opens. While somebody types, or without a key, it stays. */
const isFollowing = () => wasKeyPressed() && !isTextField(document.activeElement);

/**
 * Moves the focus to the screen beside a list. Call it when a key has pressed a card whose record that screen shows
 * already, or will show in a moment.
 */
export function enterBeside() {
  const card = document.activeElement;
  const screens = [...document.querySelectorAll<HTMLElement>('[data-beside]')];
  const screen = screens.find(element => element.checkVisibility());
  if (!screen || screen.contains(card) || !isFollowing()) return;
  noteOpener(screen, card);
  screen.focus({ preventScroll: true });
}

const isFree = () => document.activeElement === document.body;

/** Focuses the screen that stays when this one is hidden, since a tablet was turned. */
function focusOther(screen: Element) {
  const others = [...(screen.parentElement?.children ?? [])] as HTMLElement[];
  others.findLast(other => other !== screen && other.checkVisibility())?.focus({ preventScroll: true });
}

interface ScreenFocus {
  isShown: boolean;
  /** The screen has been opened beside a list or another screen. */
  isBeside: boolean;
}

/**
 * Moves the focus to a screen that appears, unless the focused element stays visible. Beside a list, the screen gets the
 * focus if a key has opened it, and Escape leads back to the card. A screen that comes back gets the focus where it was,
 * except in a text field, since that would open the on-screen keyboard. When a screen closes beside another one, the focus
 * returns to the button that opened it.
 */
export function useScreenFocus(ref: RefObject<unknown>, { isShown, isBeside }: ScreenFocus) {
  const place = useRef<HTMLElement>(null);
  const [opener] = useState(() => document.activeElement);
  const isOpening = useRef(isBeside);
  useLayoutEffect(() => {
    if (!isShown) return;
    const screen = ref.current as HTMLElement;
    const focused = document.activeElement;
    if (!openers.has(screen)) noteOpener(screen, opener);
    if (isOpening.current && isFollowing()) screen.focus({ preventScroll: true });
    else if (focused !== document.body) {
      if (!focused?.checkVisibility()) (place.current ?? screen).focus();
    }
    // What closes may still give the focus back, but not if this screen covers its opener.
    else queueMicrotask(() => isFree() && (place.current ?? screen).focus());
    isOpening.current = false;
    return () => {
      const left = document.activeElement as HTMLElement;
      const hadFocus = screen.contains(left);
      if (hadFocus) place.current = isTextField(left) ? screen : left;
      // If a screen opens in place of this one, only the place to which the opener leads is kept.
      const opener = openers.get(screen) ?? null;
      queueMicrotask(() => {
        // The pressed button may lie elsewhere and disappear with the screen, such as "back" in the header.
        if (!isFree() || !(hadFocus || wasKeyPressed())) return;
        if (!isTextField(opener)) returnFocus(opener);
        // Screens that appear now come first.
        queueMicrotask(() => isFree() && focusOther(screen));
      });
    };
  }, [ref, opener, isShown]);

  useEffect(() => {
    if (!isBeside) return;
    const screen = ref.current as HTMLElement;
    const leave = ({ key, isComposing }: KeyboardEvent) => {
      if (key === 'Escape' && !isComposing) returnFocus(openers.get(screen) ?? null);
    };
    screen.addEventListener('keydown', leave);
    return () => screen.removeEventListener('keydown', leave);
  }, [ref, isBeside]);
}
