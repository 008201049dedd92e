/** Whether the page only seems to end, since another program opens, or the user has agreed to it. */
let isUnasked = false;

/** How many forms have unsaved input. */
let unsaved = 0;
export const countUnsaved = () => unsaved;

/**
 * Has the browser ask the user before the page is closed or loaded again, which would drop their input. The answered
 * function ends this.
 */
export function askBeforeExit() {
  const ask = (event: Event) => {
    if (!isUnasked) event.preventDefault();
  };
  addEventListener('beforeunload', ask);
  unsaved++;
  return () => {
    removeEventListener('beforeunload', ask);
    unsaved--;
  };
}

/** Opens an address in the program for it, such as the one for calls, or in place of the app. The browser doesn't ask the user. */
export function openUnasked(address: string) {
  isUnasked = true;
  location.assign(address);
  isUnasked = false;
}
