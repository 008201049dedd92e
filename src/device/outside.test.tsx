import { afterEach, expect, it, vi } from 'vitest';
import { show } from '~tests/show';
import { openLink } from './links';
import { Markup } from './Markup';
import { WebView } from './WebView';

afterEach(() => vi.restoreAllMocks());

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

it('removes everything from rich text that could run code or cover the app, and reports pressed links', async () => {
  const links: string[] = [];
  const html = `
    <h2 id="root" style="position: fixed; inset: 0; color: red; text-align: center">Pump</h2>
    <table><tr><td colspan="2">Room 4</td></tr></table>
    <a href="https://example.com" style="position:fixed;inset:0;font-weight:bold" target="_top">Manual</a>
    <img src="https://example.com/p.png" usemap="#m" alt="Plan"><img src="data:image/svg+xml,x">
    <map name="m"><area href="https://evil.test" coords="0,0,9,9" shape="rect"></map>
    <iframe src="https://evil.test"></iframe><form><input name="a"></form><script>alert(1)</script>`;
  show(<Markup html={html} onLink={link => links.push(link)} />);
  await expect.poll(() => document.querySelector('.markup')).toBeTruthy();
  const shown = document.querySelector('.markup') as HTMLElement;

  expect(shown.querySelectorAll('area, map, iframe, form, input, script, [id], [usemap]')).toHaveLength(0);
  expect(shown.querySelector('h2')?.getAttribute('style')).toBe('color: red; text-align: center');
  expect(shown.querySelector('td')?.colSpan).toBe(2);
  expect(Array.from(shown.querySelectorAll('img'), ({ src }) => src)).toEqual([
    'https://example.com/p.png',
    '',
  ]);
  const link = shown.querySelector('a') as HTMLElement;
  expect(link.getAttribute('style')).toBe('font-weight: bold');
  link.click();
  expect(links).toEqual(['https://example.com']);
});

it.each([
  '<table width="900"><tr><td width="700">Room</td><td>Boiler room, cellar</td></tr></table>',
  `<pre>${'Boiler room, cellar. '.repeat(9)}</pre>`,
])('wraps rich text that was written for a wider screen: %s', async html => {
  show(<Markup html={html} onLink={() => undefined} />);
  await expect.poll(() => document.querySelector('.markup')).toBeTruthy();
  const { scrollWidth, clientWidth } = document.querySelector('.markup') as HTMLElement;
  expect(scrollWidth).toBe(clientWidth);
});

it('shows a foreign page in a frame that can’t replace the app', async () => {
  show(<WebView address={`${location.origin}/none`} label="Sign in" onNavigate={() => undefined} />);
  const findFrame = () => document.querySelector<HTMLIFrameElement>('iframe[title="Sign in"]');
  await expect.poll(findFrame).toBeTruthy();
  const { sandbox } = findFrame() as HTMLIFrameElement;
  // Without these flags the browser refuses a link that would open in place of the app.
  expect(sandbox.length).toBeGreaterThan(0);
  expect(sandbox.value).not.toContain('allow-top-navigation');
});
