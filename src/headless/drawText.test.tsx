/*
 * Checks the text components of the app and of the kit against the same three demands: they keep
 * their height in a column, draw long content in portions, and survive a browser that replaces
 * their text nodes. The cases run in a real browser, since layout and the DOM decide the outcome.
 */
import { View } from 'react-native';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Text } from '~/components';
import { Text as KitText } from '~/kit';
import { show } from '~tests/show';

/**
 * 25 characters times 8000 make 200,000, far more than the 5000 drawn at first.
 */
const long = 'Look after the bearings. '.repeat(8000);
/**
 * Measures the first element with a `dir` attribute, including the texts nested in it.
 */
const shown = () => document.querySelector('[dir]')?.textContent?.length ?? 0;

const texts = [
  ['app', Text],
  ['kit', KitText],
] as const;

// The content wants more than the 100 points there are. The lower view may shrink to nothing, so
// the text has no need to give way.
test.each(texts)('a text of the %s keeps its height above a long list', async (_, Text) => {
  show(
    <View style={{ height: 100 }}>
      <Text>Hours</Text>
      <View style={{ flexShrink: 1, minHeight: 0 }}>
        <View style={{ height: 1000 }} />
      </View>
    </View>,
  );
  const height = () => page.getByText('Hours').element().clientHeight;
  await expect.poll(height).toBeGreaterThan(10);
});

test.each(texts)('a very long text of the %s is drawn piece by piece', async (_, Text) => {
  const draw = show(<Text>{long}</Text>);
  const more = page.getByRole('button', { name: 'Show more' });
  await expect.element(more).toBeVisible();
  const first = shown();
  expect(first).toBeLessThan(10_000);
  await more.click();
  await expect.poll(shown).toBeGreaterThan(first);

  // Two lines allow at most 2 × 500 = 1000 characters, and a text with a line limit gets no
  // button.
  draw(<Text numberOfLines={2}>{long}</Text>);
  await expect.element(more).not.toBeInTheDocument();
  expect(shown()).toBeLessThan(2000);
  draw(<Text>{long.slice(0, 3000)}</Text>);
  await expect.poll(shown).toBe(3000);
});

/** Puts elements in place of all texts, as Chrome does when it translates the page. */
function translate() {
  // The nodes are collected before any is replaced. A replaced node is out of the tree, and the
  // walker couldn't go on from it.
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  const found: Node[] = [];
  while (walker.nextNode()) found.push(walker.currentNode);
  for (const text of found) {
    const element = document.createElement('font');
    text.parentNode?.replaceChild(element, text);
    element.append(text.textContent ?? '');
  }
}

test.each(texts)('a text of the %s still changes once the browser has translated it', async (_, Text) => {
  const draw = show(null);
  const mark = <Text> *</Text>;
  // Each row is drawn over the translated result of the row before. Together they change a text,
  // take it away, bring it back, change a number beside it and remove that part.
  for (const [text, part, whole] of [
    ['Hall', mark, 'Hall *'],
    ['Roof', mark, 'Roof *'],
    [undefined, mark, ' *'],
    ['Room ', 1, 'Room 1'],
    ['Room ', 2, 'Room 2'],
    ['Roof', undefined, 'Roof'],
  ]) {
    draw(
      <Text>
        {text}
        {part}
      </Text>,
    );
    await expect.poll(() => document.querySelector('[dir]')?.textContent).toBe(whole);
    translate();
  }
  // One press raises the limit from 5000 to 10,000, so all 6000 characters are shown.
  draw(<Text>{long.slice(0, 6000)}</Text>);
  await page.getByRole('button', { name: 'Show more' }).click();
  await expect.poll(shown).toBe(6000);
  translate();
  // The raised limit is kept for the new text, so 5500 characters need no second press.
  draw(<Text>{long.slice(0, 5500)}</Text>);
  await expect.poll(shown).toBe(5500);
});
