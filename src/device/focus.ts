import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';

/** How many layers lie over an element that can't be reached meanwhile. */
const covered = new Map<Element, number>();

function cover(element: Element, change: 1 | -1) {
  const layers = (covered.get(element) ?? 0) + change;
  covered.set(element, layers);
  element.toggleAttribute('inert', layers > 0);
  if (!layers) covered.delete(element);
}

/** Everything on the page that lies beside the layer, at whatever depth. */
function* aroundOf(layer: Element): Generator<Element> {
  for (let inside = layer; inside.parentElement && inside !== document.body; inside = inside.parentElement)
    for (const sibling of inside.parentElement.children) if (sibling !== inside) yield sibling;
}

/** What has no name of its own is called by its heading, or else as what opened it. */
function giveName(layer: HTMLElement, opener: Element | null) {
  const namesake = layer.querySelector('[role=heading]') ?? (opener === document.body ? null : opener);
  // Icons are letters that nobody can read.
  layer.ariaLabel ||= namesake?.ariaLabel || (namesake?.textContent ?? '').replace(/\p{Co}/gu, '') || null;
}

interface HeldFocus {
  /** Nothing else on the page can be reached meanwhile. */
  liesOverAll?: boolean;
  /** Lets go while the element is hidden. */
  isShown?: boolean;
}

/**
 * Brings keyboard and screen reader into something that has just opened. Whatever had the focus before gets it back when
 * that closes.
 */
export function useHeldFocus(
  ref: RefObject<unknown>,
  { liesOverAll = true, isShown = true }: HeldFocus = {},
) {
  const [opener] = useState(() => document.activeElement);
  // React ends layout effects when it hides the screen around them, and begins them again when the screen shows.
  useLayoutEffect(() => {
    if (!isShown) return;
    const layer = ref.current as HTMLElement;
    const around = liesOverAll ? [...aroundOf(layer)] : [];
    for (const element of around) cover(element, 1);
    giveName(layer, opener);
    // The focus waits until everything has been drawn or removed.
    queueMicrotask(() => {
      if (!layer.contains(document.activeElement)) layer.focus();
    });
    return () => {
      for (const element of around) cover(element, -1);
      queueMicrotask(() => {
        if (document.activeElement === document.body) (opener as HTMLElement | null)?.focus();
      });
    };
  }, [ref, opener, liesOverAll, isShown]);
}

/** Everything open that hears the Escape key, the newest last. */
const hearers: RefObject<unknown>[] = [];

const isInReach = ({ current }: RefObject<unknown>) =>
  current instanceof Element && current.checkVisibility() && !current.closest('[inert]');

/**
 * Calls `onEscape` when somebody presses Escape or the device's way back, wherever the focus is. Of several open elements
 * the newest hears the key, and nobody else; without `onEscape` it stays open.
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

export const focusFirstOption = (inside: unknown) =>
  (inside as Element | null)?.querySelector<HTMLElement>('[role=option]')?.focus();

/** Scrolls to what is marked as wrong or missing, the first of it, once that is drawn. */
export const revealInvalid = () =>
  requestAnimationFrame(() => {
    const marked = document.querySelectorAll('[aria-invalid=true]');
    // Screens below the present one are still there, out of sight.
    const first = [...marked].find(element => element.checkVisibility());
    first?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  });

/** Takes an element out of reach for as long as something lies over it. */
export function useCovered(ref: RefObject<unknown>, isCovered: boolean) {
  useLayoutEffect(() => {
    if (!isCovered) return;
    const element = ref.current as Element;
    cover(element, 1);
    return () => cover(element, -1);
  }, [ref, isCovered]);
}

/**
 * Takes the focus along where one screen hides another, and back to its old place when that shows again; not into a text
 * field, whose keyboard would open. A focus that stays in sight stays where it is.
 */
export function useKeptFocus(ref: RefObject<unknown>, isShown: boolean) {
  const place = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    if (!isShown) return;
    const screen = ref.current as HTMLElement;
    const focused = document.activeElement;
    if (focused === document.body) place.current?.focus();
    else if (!focused?.checkVisibility()) (place.current ?? screen).focus();
    return () => {
      const left = document.activeElement as HTMLElement;
      if (screen.contains(left)) place.current = left.matches('input, textarea') ? screen : left;
    };
  }, [ref, isShown]);
}

const LISTS = '[role=listbox], [role=menu]';

/** Lets the arrow keys walk through the options of a list and the actions of a menu. */
export function walkByArrows() {
  function walk(event: KeyboardEvent) {
    const step = event.key === 'ArrowDown' ? 1 : event.key === 'ArrowUp' ? -1 : 0;
    const target = event.target as Element;
    // One that has just opened in a dialog begins with the first arrow.
    const list = target.closest(LISTS) ?? (target.role === 'dialog' && target.querySelector(LISTS));
    if (!step || !list) return;
    event.preventDefault();
    const items = [...list.querySelectorAll<HTMLElement>('[role=option], [role=menuitem]')];
    items[items.indexOf(document.activeElement as HTMLElement) + step]?.focus();
  }
  addEventListener('keydown', walk);
  return () => removeEventListener('keydown', walk);
}
