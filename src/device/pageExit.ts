/**
 * Has the browser ask the user before the page is closed or loaded again, which would drop their input. The answered
 * function ends this.
 */
export function askBeforeExit() {
  const ask = (event: Event) => event.preventDefault();
  addEventListener('beforeunload', ask);
  return () => removeEventListener('beforeunload', ask);
}
