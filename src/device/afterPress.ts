/**
 * Whether the user is pressing something. The style `:active` doesn't tell that early enough: in Firefox it comes only
 * after the last field has lost the focus.
 */
let isPressing = false;

for (const type of ['mousedown', 'mouseup', 'dragend', 'keydown'])
  addEventListener(
    type,
    () => {
      isPressing = type === 'mousedown';
    },
    true,
  );

/**
 * Runs something once the present press has reached its button, and before the button acts. Fields that grow when they
 * lose the focus need this: the button below would move away under the finger, and the press would be lost. Without a
 * press it runs at once.
 */
export function afterPress(run: () => void) {
  if (!isPressing) return run();
  const stop = new AbortController();
  const once = () => {
    if (stop.signal.aborted) return;
    stop.abort();
    run();
  };
  const options = { capture: true, signal: stop.signal };
  addEventListener('click', once, options);
  // A press that ends elsewhere is no click.
  for (const end of ['mouseup', 'dragend', 'pointercancel'])
    addEventListener(end, () => setTimeout(once), options);
}
