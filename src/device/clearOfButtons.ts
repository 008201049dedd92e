import { type RefObject, useLayoutEffect } from 'react';

const BUTTONS = 'button, [role=button], [role=tab], [role=menu], [data-unfolded]';
/** The actions that a button has unfolded. */
const ACTIONS = '[role=menu], [data-unfolded]';
const GAP = 8;

/** Buttons in scroll views. These hold still while somebody draws in them, and would then look like any other box. */
const scrolling = new WeakSet<Element>();

function scrolls(button: Element) {
  // Pins move with their map.
  if (button.closest('.leaflet-map-pane')) scrolling.add(button);
  for (let around = button.parentElement; around && !scrolling.has(button); around = around.parentElement)
    if (/auto|scroll/.test(getComputedStyle(around).overflowY)) scrolling.add(button);
  return scrolling.has(button);
}

/**
 * How far up the box of an element must move to stand above the buttons that always stay in their place, and whether unfolded
 * actions are among these.
 */
function getWayUp(element: Element, { left, right, top: lowest, height }: DOMRect) {
  const buttons = [...document.querySelectorAll(BUTTONS)]
    .map(button => ({ button, edges: button.getBoundingClientRect() }))
    .filter(({ edges }) => edges.left < right && edges.right > left)
    .sort((one, other) => other.edges.bottom - one.edges.bottom);
  let top = lowest;
  let hasActions = false;
  for (const { button, edges } of buttons) {
    const isCovered = edges.top < top + height && edges.bottom > top;
    if (!isCovered || element.contains(button) || button.closest('[inert]')) continue;
    if (!button.checkVisibility() || scrolls(button)) continue;
    hasActions ||= button.matches(ACTIONS);
    const above = edges.top - GAP - height;
    if (above > 0) top = above;
  }
  return { wayUp: lowest - top, hasActions };
}

/**
 * Moves an element that lies over the screen up, away from what always stands below it: the footer, the tabs, the floating
 * button, and the buttons of an open dialog. What scrolls can be covered, since the element would else jump about.
 *
 * Most messages come with the end of a form, which closes a moment later. So the element only shows once its place has stayed
 * the same for a while. It would else cover the buttons of the next screen, and then slide away from them.
 *
 * Unfolded actions can fill the whole height. With `isBrief` the element hides while they would be below it.
 */
export function useClearOfButtons(ref: RefObject<unknown>, isBrief: boolean) {
  useLayoutEffect(() => {
    const element = ref.current as HTMLElement;
    const place = element.parentElement as HTMLElement;
    let last: number | undefined;
    let repeated = 0;
    function move() {
      const { left, width } = element.getBoundingClientRect();
      const { top, height } = place.getBoundingClientRect();
      const { wayUp, hasActions } = getWayUp(element, new DOMRect(left, top, width, height));
      if (isBrief && hasActions) {
        element.style.opacity = '0';
        return;
      }
      element.style.translate = `0 ${-wayUp}px`;
      repeated = wayUp === last ? repeated + 1 : 0;
      last = wayUp;
      if (repeated > 1) Object.assign(element.style, { opacity: 1, transition: 'translate 0.2s' });
    }
    element.style.opacity = '0';
    move();
    const timer = setInterval(move, 100);
    return () => clearInterval(timer);
  }, [ref, isBrief]);
}
