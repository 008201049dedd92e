import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { focusNear, scrollForKeys } from './lostFocus';

/** The number of layers over each element that can't be reached because of them. */
const covered = new Map<Element, number>();

function cover(element: Element, change: 1 | -1) {
  const layers = (covered.get(element) ?? 0) + change;
  covered.set(element, layers);
  element.toggleAttribute('inert', layers > 0);
  if (!layers) covered.delete(element);
}

/**
 * All elements of the page that neither contain the layer nor belong to it. A dialog that is part of a screen leaves out
 * the place for what opens above the screen, since its own lists and messages open there, too. In that place, what has opened
 * later lies above the layer. It stays in reach when the layer comes back.
 */
function* aroundOf(layer: Element): Generator<Element> {
  for (let inside = layer; inside.parentElement && inside !== document.body; inside = inside.parentElement)
    for (const sibling of inside.parentElement.children) {
      if (sibling === inside && sibling.parentElement?.matches('[data-above-screen]')) break;
      if (sibling !== inside && !sibling.matches('[data-above-screen]')) yield sibling;
    }
}

/** Names a layer without a label after its heading, or else after the button that opened it. */
function giveName(layer: HTMLElement, opener: Element | null) {
  const namesake = layer.querySelector('[role=heading]') ?? (opener === document.body ? null : opener);
  // The letters of icon fonts are no readable text.
  layer.ariaLabel ||= namesake?.ariaLabel || (namesake?.textContent ?? '').replace(/\p{Co}/gu, '') || null;
}

let messages = 0;

/** Lets screen readers read out the message of a layer after its name, unless that is the message itself. */
function describe(layer: HTMLElement) {
  const texts = [...layer.querySelectorAll('[data-message]')].filter(
    ({ textContent }) => textContent && textContent !== layer.ariaLabel,
  );
  for (const text of texts) text.id ||= `message-${++messages}`;
  if (texts.length) layer.setAttribute('aria-describedby', texts.map(({ id }) => id).join(' '));
}

/** The elements that had the focus when each layer or screen opened, or null if nothing is left to which they lead. */
export const openers = new WeakMap<Element, Element | null>();

/** Finds the opener itself or, if it was in a menu that is closed by now, the menu's own opener. */
function findPlace(opener: Element | null) {
  let place = opener;
  while (place && !place.isConnected)
    place = openers.has(place) ? (openers.get(place) ?? null) : place.parentElement;
  return place;
}

/**
 * Notes which element had the focus when a layer or screen opened. It may lie in a closed menu, whose own opener lies in a
 * closed screen, and so on. Each of these only keeps the place to which it leads by now, or all would stay in memory.
 */
export function noteOpener(layer: Element, opener: Element | null) {
  openers.set(layer, opener);
  forgetClosed(opener);
}

function forgetClosed(opener: Element | null) {
  for (let around = opener; around; around = around.parentElement) {
    const own = openers.get(around);
    if (!own || own.isConnected) continue;
    // What is still open needs its own opener when it closes.
    if (around.isConnected) forgetClosed(own);
    else openers.set(around, findPlace(own));
  }
}

/**
 * Focuses the opener of a layer again. If it was in a menu that is closed by now, the menu's own opener gets the focus. If
 * it was removed, what stands in its place does.
 */
export function returnFocus(opener: Element | null) {
  const place = findPlace(opener);
  if (place) (place as HTMLElement).focus(scrollForKeys());
  else if (opener) focusNear(opener);
}

interface DialogFocus {
  /** Keeps everything else on the page out of reach. */
  liesOverAll?: boolean;
  /** While this is false, the rest of the page can be reached again. */
  isShown?: boolean;
}

/**
 * Moves the focus into an element that has just opened, such as a dialog. When the element closes, the focus returns to
 * where it was.
 */
export function useDialogFocus(
  ref: RefObject<unknown>,
  { liesOverAll = true, isShown = true }: DialogFocus = {},
) {
  const [opener] = useState(() => document.activeElement);
  // A layout effect, since React ends these when it hides a screen, and starts them again when it shows the screen.
  useLayoutEffect(() => {
    if (!isShown) return;
    const layer = ref.current as HTMLElement;
    const around = liesOverAll ? [...aroundOf(layer)] : [];
    for (const element of around) cover(element, 1);
    noteOpener(layer, opener);
    giveName(layer, opener);
    describe(layer);
    // Only after React has drawn and removed everything can the focus move.
    queueMicrotask(() => {
      if (!layer.contains(document.activeElement)) layer.focus({ preventScroll: true });
    });
    return () => {
      for (const element of around) cover(element, -1);
      queueMicrotask(() => {
        if (document.activeElement === document.body) returnFocus(opener);
      });
    };
  }, [ref, opener, liesOverAll, isShown]);
}

/** The open elements that close with Escape, the newest last. */
const hearers: RefObject<unknown>[] = [];

export const isInReach = ({ current }: RefObject<unknown>) =>
  current instanceof Element && current.checkVisibility() && !current.closest('[inert]');

/**
 * Calls `onEscape` when somebody presses Escape or the device's back button, wherever the focus is. If several elements
 * are open, only the newest one hears the key. Without `onEscape` it stays open.
 */
export function useEscape(ref: RefObject<unknown>, onEscape?: () => void) {
  const latest = useRef(onEscape);
  latest.current = onEscape;
  useEffect(() => {
    hearers.push(ref);
    const hear = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || hearers.findLast(isInReach) !== ref) return;
      event.stopImmediatePropagation();
      latest.current?.();
    };
    document.addEventListener('keydown', hear, true);
    return () => {
      hearers.splice(hearers.indexOf(ref), 1);
      document.removeEventListener('keydown', hear, true);
    };
  }, [ref]);
}

/** Keeps an element out of reach, such as one that another covers. */
export function useCovered(ref: RefObject<unknown>, isCovered: boolean) {
  useLayoutEffect(() => {
    if (!isCovered) return;
    const element = ref.current as Element;
    cover(element, 1);
    return () => cover(element, -1);
  }, [ref, isCovered]);
}
