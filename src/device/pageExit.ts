/** Whether the app itself opens another program or page. */
let isOwn = false;

/**
 * Has the browser ask the user before the page is closed or loaded again, which would drop their input. The answered
 * function ends this.
 */
export function askBeforeExit() {
  const ask = (event: Event) => {
    if (!isOwn) event.preventDefault();
  };
  addEventListener('beforeunload', ask);
  return () => removeEventListener('beforeunload', ask);
}

/** Opens an address in the program for it, such as the one for calls, without asking the user as before an exit. */
export function openProgram(address: string) {
  isOwn = true;
  location.assign(address);
  isOwn = false;
}

/** Lets the app open a page in its own place without asking the user. Their input must be stored before. */
export function allowExit() {
  isOwn = true;
  // Safari only asks after the call that opens the page.
  setTimeout(() => {
    isOwn = false;
  }, 1000);
}
