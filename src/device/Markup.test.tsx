/*
 * Tests in a real browser how Markup shows rich text: what it removes, how it keeps letters
 * readable, and how it fits wide content onto a small screen. The helpers render the text, wait
 * for it and measure it: findWide answers the parts that overflow, findLook builds on it to read
 * computed styles, and getWidths measures the cells of a table. The results depend on the size of
 * the viewport, so a test that changes it has to put it back.
 */
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { Markup } from './Markup';

it('removes everything from rich text that could run code or cover the app, and reports pressed links', async () => {
  const links: string[] = [];
  // Harmful parts are mixed with harmless ones, some within the same element, so the test also
  // fails if too much is removed.
  const html = `
    <h2 id="root" style="position: fixed; inset: 0; color: red; text-align: center">Pump</h2>
    <table><tr><td colspan="2">Room 4</td></tr></table>
    <a href="https://example.com" style="position:fixed;inset:0;font-weight:bold" target="_top">Manual</a>
    <img src="https://example.com/p.png" usemap="#m" alt="Plan"><img src="data:image/svg+xml,x">
    <map name="m"><area href="https://evil.test" coords="0,0,9,9" shape="rect"></map>
    <iframe src="https://evil.test"></iframe><form><input name="a"></form><script>alert(1)</script>`;
  show(<Markup html={html} onLink={link => links.push(link)} />);
  // The text may not be there as soon as show returns, so wait for it before reading from it.
  await expect.poll(() => document.querySelector('.markup')).toBeTruthy();
  const shown = document.querySelector('.markup') as HTMLElement;

  // The last two look for attributes rather than elements: the heading and the first picture stay,
  // but without id and usemap.
  expect(shown.querySelectorAll('area, map, iframe, form, input, script, [id], [usemap]')).toHaveLength(0);
  // Position and inset would let the heading cover the whole app, so they go, while colour and
  // alignment stay.
  expect(shown.querySelector('h2')?.getAttribute('style')).toBe('color: red; text-align: center');
  expect(shown.querySelector('td')?.colSpan).toBe(2);
  // The second picture stays as an element, but its SVG data is gone, so its src reads as an empty
  // string.
  expect(Array.from(shown.querySelectorAll('img'), ({ src }) => src)).toEqual([
    'https://example.com/p.png',
    '',
  ]);
  const link = shown.querySelector('a') as HTMLElement;
  expect(link.getAttribute('style')).toBe('font-weight: bold');
  link.click();
  // The address is reported as it was written. The href property of the link would have added a
  // slash at the end.
  expect(links).toEqual(['https://example.com']);
});

/**
 * The picture is held in its own address, so the tests load it without a network.
 */
const dot = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=';
const picture = `<img width="90" src="${dot}">`;

/** Shows rich text, and answers the parts of it that can be scrolled sideways. */
async function findWide(html: string) {
  show(<Markup html={html} onLink={() => undefined} />);
  await expect.poll(() => document.querySelector('.markup')).toBeTruthy();
  // Tables and all that is in them are left out, so a table that is too wide counts through the
  // element around it.
  const parts = document.querySelectorAll<HTMLElement>('.markup, .markup :not(table, table *)');
  // The content is wider than the room for it, so this part can be scrolled or is cut off.
  return [...parts].filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth);
}

// Each text is too wide for a reason of its own: fixed widths, a table within a table, spaces that
// don't break, and preformatted lines. An empty list means that all of it was fitted in.
it.each([
  '<table width="900"><tr><td width="700">Room</td><td>Boiler room, cellar</td></tr></table>',
  '<table><tr><td><table width="900"><tr><td>Boiler room</td><td>Cellar</td></tr></table></td></tr></table>',
  `<table><tr><td>${'Boiler&nbsp;room,&nbsp;cellar.&nbsp;'.repeat(9)}</td></tr></table>`,
  `<pre>${'Boiler room, cellar. '.repeat(9)}</pre>`,
])('wraps rich text that was written for a wider screen: %s', async html => {
  expect(await findWide(html)).toEqual([]);
});

/**
 * Combined with colours in the cases below, where the picture has to be dropped and the colour
 * beside it kept.
 */
const image = 'url(https://example.com/a.png)';

/** Shows rich text, and answers the look of its innermost part. */
async function findLook(html: string) {
  // Called to render the text and wait for it; the answer isn't needed here.
  await findWide(html);
  // The cases leave their tags open, so the text at the end lands in the element opened last,
  // which is also the last in document order. For a td followed by a b, that is the b.
  const part = [...document.querySelectorAll('.markup *')].at(-1) as Element;
  return getComputedStyle(part);
}

it.each([
  ['<td style="color:white;background:#4472C4">', 'rgb(68, 114, 196)', 'white'],
  ['<td bgcolor="4472C4" style="color:white">', 'rgb(68, 114, 196)', 'white'],
  [`<td style="color:white;background:red ${image}">`, 'rgb(255, 0, 0)', 'white'],
  // Letters without a colour of their own
  ['<td style="background:yellow">', 'rgb(255, 255, 0)', 'black'],
  ['<td style="background:navy">', 'rgb(0, 0, 128)', 'white'],
  ['<td style="background:navy"><b style="background:yellow">', 'rgb(255, 255, 0)', 'black'],
  ['<td style="color:red"><b style="background:yellow">', 'rgb(255, 255, 0)', 'red'],
  ['<td style="color:white;background:navy"><a href="#">', 'rgba(0, 0, 0, 0)', 'white'],
  ['<td style="color:black;background:navy">', 'rgb(0, 0, 128)', 'white'],
  ['<td style="background:rgba(0,0,0,0.8)">', 'rgb(51, 51, 51)', 'white'],
  // White letters whose ground isn't shown
  [`<td style="color:white;background:${image}">`, 'rgba(0, 0, 0, 0)', 'black'],
  ['<td><font color="FFFFFF">', 'rgba(0, 0, 0, 0)', 'black'],
  ['<td style="color:#e8eaed">', 'rgba(0, 0, 0, 0)', 'black'],
  ['<td style="color:white"><b style="background:navy">High</b> <i>', 'rgba(0, 0, 0, 0)', 'black'],
  // The ground of the app
  ['<td style="background:#fff"><a href="#">', 'rgba(0, 0, 0, 0)', '#0a5f99'],
])('shows rich text on its ground, so that it can be read: %s', async (cell, ground, letters) => {
  const { backgroundColor, backgroundImage, color } = await findLook(`<table><tr>${cell}Danger`);
  expect([backgroundColor, backgroundImage]).toEqual([ground, 'none']);
  // The browser answers computed colours in rgb form, so "white" can't be compared with them
  // directly. Giving the expected colour to a sample turns it into the same form.
  const sample = document.createElement('p');
  document.querySelector('.markup')?.append(sample);
  sample.style.color = letters;
  expect(color).toBe(getComputedStyle(sample).color);
});

it('draws no white ends over the white letters of a table on a dark ground', async () => {
  await findWide('<div style="color:white;background:navy"><table><tr><td>Danger');
  // The ends would be drawn as a background image of this element, so "none" means that they are
  // absent.
  expect(getComputedStyle(document.querySelector('.wide') as Element).backgroundImage).toBe('none');
});

// "as const" keeps the property names as literal types, so that they can be looked up in the
// computed style.
it.each([
  ['<strike>', 'textDecorationLine', 'line-through'],
  ['<b style="text-decoration: line-through">', 'textDecorationLine', 'line-through'],
  ['<a href="#" style="text-decoration: none">', 'textDecorationLine', 'underline'],
  ['<ol type="a"><li>', 'listStyleType', 'lower-alpha'],
  [`<ol style="list-style: lower-roman ${image}"><li>`, 'listStyleType', 'lower-roman'],
] as const)('shows the lines and lists of rich text: %s', async (html, name, value) => {
  const look = await findLook(`${html}Close the valve`);
  // The list image is checked in each case, but only the last one sets it: there the picture has
  // to go while lower-roman stays.
  expect([look[name], look.listStyleImage]).toEqual([value, 'none']);
});

it.each([
  ['table', '<table>', 'Responsibilities'],
  ['table on the right', '<table align="right">', 'Responsibilities'],
  ['table of links', '<table>', '<a href="https://example.com">Responsibilities</a>'],
  ['table of plain texts', '<table>', '<pre>Responsibilities</pre>'],
])('keeps the words of a wide %s whole, and lets it scroll within the text', async (_, table, word) => {
  // "Duties" stands outside the table. If it turned up in the part that scrolls, the whole text
  // would be moving and not just the table.
  const wide = await findWide(`Duties: ${table}<tr>${`<td>${word}</td>`.repeat(5)}</tr></table>`);
  expect(wide).toHaveLength(1);
  expect(wide[0]?.textContent).not.toContain('Duties');
  const [first, ...others] = Array.from(document.querySelectorAll('td'), cell =>
    cell.getBoundingClientRect(),
  );
  // What overflows to the left of a scrolling part can't be reached by scrolling, so the first
  // cell must not begin before it. This matters most for the table on the right.
  expect(first?.left).toBeGreaterThanOrEqual(wide[0]?.getBoundingClientRect().left as number);
  // Wide and low together mean that the word stands on one line; broken into pieces, it would make
  // the cell narrow and high.
  expect(first?.width).toBeGreaterThan(90);
  expect(first?.height).toBeLessThan(50);
  // The last cell begins beyond the edge of the screen, which proves that the table really needs
  // to scroll.
  expect(others.at(-1)?.left).toBeGreaterThan(innerWidth);
});

it('keeps the proportions of a photo that is wider than the screen', async () => {
  await findWide(`<img width="1200" height="900" src="${dot}">`);
  // The attributes ask for 1200 by 900, which is 4 to 3. On a screen 390 wide, a picture of full
  // width would have to be about 292 high.
  const { width, height } = (document.querySelector('.markup img') as Element).getBoundingClientRect();
  expect(width).toBeLessThanOrEqual(innerWidth);
  expect(width / height).toBeCloseTo(4 / 3, 1);
});

it('leaves a picture that is a line across the text as low as it is', async () => {
  await findWide(`<img width="100%" height="2" src="${dot}">`);
  const line = document.querySelector('.markup img') as HTMLElement;
  // The line has to stretch to the width of the text while its height stays at 2. Keeping its
  // proportions would shrink it to fit that height, hence "fill".
  expect([line.clientHeight, getComputedStyle(line).objectFit]).toEqual([2, 'fill']);
});

it('gives a table within another one its own width where there is room', async () => {
  // Registered before the viewport changes, so that the later tests get the narrow one back even
  // if this test fails.
  onTestFinished(() => page.viewport(390, 844));
  await page.viewport(834, 844);
  await findWide('<table><tr><td><table width="300"><tr><td>Room</td></tr></table></td></tr></table>');
  expect(document.querySelector('table table')?.clientWidth).toBe(300);
});

/** The widths of the cells of a table in rich text. */
async function getWidths(rows: string) {
  show(<Markup html={`<table>${rows}</table>`} onLink={() => undefined} />);
  const findCells = () => [...document.querySelectorAll('td, th')];
  // The cells are looked up anew on each attempt, as they may not exist yet after show. Without
  // any, the test fails here and not on an empty list of widths.
  await expect.poll(findCells).not.toHaveLength(0);
  return findCells().map(({ clientWidth }) => clientWidth);
}

it.each([
  ['a word', '<tr><td width="700">Room</td><td>Cellar</td></tr>'],
  ['a label', '<tr><td width="100%">Room</td><td>Cellar</td></tr>'],
  ['a heading', '<colgroup><col width="700"><col></colgroup><tr><th>Room</th><th>Cellar</th></tr>'],
  ['a picture', `<tr><td width="700">Room</td><td>${picture}</td></tr>`],
  ['a word without widths', `<tr><td>${'Room '.repeat(99)}</td><td>Cellar</td></tr>`],
  ['a word beside two', '<tr><td width="400">1</td><td width="400">2</td><td>Cellar</td></tr>'],
])('leaves %s readable beside a column that is too wide for the screen', async (_, rows) => {
  // The first column is the one that asks for too much room, and the last is the one that must
  // stay readable beside it. The case with three columns has another wide one between them.
  const [wide = 0, ...others] = await getWidths(rows);
  expect(others.at(-1)).toBeGreaterThan(30);
  expect(others.at(-1)).toBeLessThan(wide);
});

it('shows a picture beside whole words, even if it arrives late', async () => {
  // Builds a GIF from characters that set its size and occur twice in the data. The test first
  // sees one that is 1 pixel wide, then swaps in a larger one.
  const toPicture = (size: string) => `data:image/gif;base64,R0lGODlh${size}AAAAACwAAAAA${size}AAA=`;
  await getWidths(`<tr><td><img src="${toPicture('AQAB')}"></td><td width="700">Responsibilities</td></tr>`);
  const image = document.querySelector('.markup img') as HTMLImageElement;
  // Wait until the small picture has been laid out. Only then does the new src count as a picture
  // that arrives late, after the columns got their widths.
  await expect.poll(() => image.clientWidth).toBe(1);
  image.src = toPicture('WgAB');
  await expect.poll(() => image.clientWidth).toBeGreaterThan(30);
});

it('keeps the widths of columns that leave room for the others', async () => {
  const rows = `<tr><td width="90">${picture}</td><td width="120">Room</td><td>${'Cellar '.repeat(99)}</td></tr>`;
  // clientWidth includes the padding of a cell, so 90 and 120 are measured as 92 and 122. The
  // third column has no width of its own and takes what is left, so it isn't compared.
  expect((await getWidths(rows)).slice(0, 2)).toEqual([92, 122]);
});
