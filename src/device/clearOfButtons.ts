import { type RefObject, useLayoutEffect } from 'react';

const BUTTONS = 'button, [role=button], [role=tab], [role=menuitem]';
const GAP = 8;

/** How far up an element must move to cover no button: 0 if it covers none, or if no place is free. */
function getWayUp(element: Element, box: DOMRect) {
  const buttons = [...document.querySelectorAll(BUTTONS)]
    .filter(button => !element.contains(button) && !button.closest('[inert]') && button.checkVisibility())
    .map(button => button.getBoundingClientRect())
    .filter(({ left, right }) => left < box.right && right > box.left)
    .sort((one, other) => other.bottom - one.bottom);
  let { top } = box;
  for (const button of buttons)
    if (button.top < top + box.height && button.bottom > top) top = button.top - GAP - box.height;
  return top > 0 ? box.top - top : 0;
}

/** Moves an element that lies over the screen up, away from the buttons below it, also when another screen opens. */
export function useClearOfButtons(ref: RefObject<unknown>) {
  useLayoutEffect(() => {
    const element = ref.current as HTMLElement;
    let way = 0;
    function move() {
      const { x, y, width, height } = element.getBoundingClientRect();
      way = getWayUp(element, new DOMRect(x, y + way, width, height));
      element.style.translate = `0 ${-way}px`;
    }
    move();
    const timer = setInterval(move, 100);
    return () => clearInterval(timer);
  }, [ref]);
}
