/*
 * Checks what leaves the app and what stays locked in a frame. `openLink` runs with a mocked
 * `window.open`, so no tab opens, and the calls show whether and with which address it would have.
 * The frame is judged by its sandbox flags alone.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { show } from '~tests/show';
import { openLink } from './links';
import { WebView } from './WebView';

afterEach(() => vi.restoreAllMocks());

// A scheme outside the list needs a template with the same one. The `javascript:` and `file:` rows
// have such a template and are refused all the same, since `unsafeSchemes` comes before it.
it.each([
  ['https://example.com', '', true],
  ['mailto:ada@example.com', '', true],
  ['tel://0123', '', true],
  ['geo:0,0?q=1,2', '', true],
  ['gis-viewer://show?id=7', 'gis-viewer://show?id={ID}', true],
  ['gis-viewer://show?id=7', '', false],
  ['javascript:alert(1)', 'javascript:{ID}', false],
  ['data:text/html,x', '', false],
  ['file:///etc/passwd', 'file:///{ID}', false],
  ['intent://scan#Intent;end', '', false],
  ['ms-settings:display', '', false],
  ['pump', '', false],
])('opens %s with the template "%s": %s', (address, template, isOpened) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  expect(openLink(address, template)).toBe(isOpened);
  expect(open).toHaveBeenCalledTimes(isOpened ? 1 : 0);
});

// "(0)" goes as a whole, while "(040)" loses only its 0 and keeps the bracket: "(40)". Numbers
// after +39, +992 and +226 keep the 0, and +38 and +4 need it to complete the code. A text after
// "?" is never changed.
it.each([
  ['tel:+49(0)40123', 'tel:+4940123'],
  ['tel:+49(040)123', 'tel:+49(40)123'],
  ['tel:0049 (0) 40 123', 'tel:0049  40 123'],
  ['sms:(+44)%20(0)20%20123', 'sms:(+44)%2020%20123'],
  ['tel:+39(0)6123', 'tel:+39(0)6123'],
  ['tel:+992 (00) 123-45-67', 'tel:+992 (00) 123-45-67'],
  ['tel:+226(01)234567', 'tel:+226(01)234567'],
  ['tel:+38(044)123', 'tel:+38(044)123'],
  ['tel:+4 (0722) 123', 'tel:+4 (0722) 123'],
  ['tel:(0)40123', 'tel:(0)40123'],
  ['sms:0171123?body=+49 (0)40 123', 'sms:0171123?body=+49 (0)40 123'],
])('dials %s as %s', (address, dialled) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  openLink(address);
  expect(open.mock.lastCall?.[0]).toBe(dialled);
});

it('shows a foreign page in a frame that can’t replace the app', async () => {
  show(<WebView address={`${location.origin}/none`} label="Sign in" onNavigate={() => undefined} />);
  const findFrame = () => document.querySelector<HTMLIFrameElement>('iframe[title="Sign in"]');
  await expect.poll(findFrame).toBeTruthy();
  const { sandbox } = findFrame() as HTMLIFrameElement;
  // Without these flags the browser refuses a link that would open in place of the app.
  expect(sandbox.length).toBeGreaterThan(0);
  // A frame without the sandbox attribute has an empty list, too, and would pass this line, so the
  // length is checked first.
  expect(sandbox.value).not.toContain('allow-top-navigation');
});
