/** Whether the page only seems to end, since another program opens. */
let isStaying = false;

/**
 * Has the browser ask the user before the page is closed or loaded again, which would drop their input. The answered
 * function ends this.
 */
export function askBeforeExit() {
  const ask = (event: Event) => {
    if (!isStaying) event.preventDefault();
  };
  addEventListener('beforeunload', ask);
  return () => removeEventListener('beforeunload', ask);
}

/** Opens an address in the program for it, such as the one for calls, without asking the user as before an exit. */
export function openProgram(address: string) {
  isStaying = true;
  location.assign(address);
  isStaying = false;
}
