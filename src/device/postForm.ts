/**
 * Sends a form to a page outside of the app, with the cookies that the page has set on this device, if both share a
 * domain. The answer can't be read. The form also arrives if the app is closed meanwhile.
 */
export async function postForm(address: string, fields: Record<string, string>): Promise<void> {
  await fetch(address, {
    method: 'POST',
    mode: 'no-cors',
    credentials: 'include',
    keepalive: true,
    body: new URLSearchParams(fields),
  });
}
