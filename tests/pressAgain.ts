/** Presses a button a second time, soon after the first press: the browser counts both, and the focus goes to the button. */
export function pressAgain(button: Element) {
  const press = { bubbles: true, cancelable: true, detail: 2 };
  button.dispatchEvent(new PointerEvent('pointerdown', { ...press, pointerType: 'mouse' }));
  (button as HTMLElement).focus();
  button.dispatchEvent(new MouseEvent('click', press));
}
