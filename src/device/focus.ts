import { type RefObject, useEffect, useLayoutEffect, useState } from 'react';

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

/**
 * Brings keyboard and screen reader into something that has just opened, and keeps them there where it lies over
 * everything else. Escape asks to close it; whatever had the focus before gets it back in the end.
 */
export function useHeldFocus(ref: RefObject<unknown>, onEscape?: () => void, liesOverAll = true) {
  const [opener] = useState(() => document.activeElement);
  useEffect(() => {
    const layer = ref.current as HTMLElement;
    const around = liesOverAll ? [...aroundOf(layer)] : [];
    for (const element of around) cover(element, 1);
    if (!layer.contains(document.activeElement)) layer.focus();
    return () => {
      for (const element of around) cover(element, -1);
      if (document.activeElement === document.body) (opener as HTMLElement | null)?.focus();
    };
  }, [ref, opener, liesOverAll]);
  useEffect(() => {
    const layer = ref.current as HTMLElement;
    const leave = (event: KeyboardEvent) => {
      // A frame that can't be closed by itself leaves the key to whoever listens further out.
      if (event.key !== 'Escape' || !(onEscape || liesOverAll)) return;
      event.stopPropagation();
      onEscape?.();
    };
    layer.addEventListener('keydown', leave);
    return () => layer.removeEventListener('keydown', leave);
  }, [ref, onEscape, liesOverAll]);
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

/** Moves the focus from one option of a list to the one after or before it. */
export function focusNeighbour(option: unknown, step: 1 | -1) {
  const list = (option as Element).closest('[role=listbox]');
  const options = [...(list?.querySelectorAll<HTMLElement>('[role=option]') ?? [])];
  options[options.indexOf(option as HTMLElement) + step]?.focus();
}
