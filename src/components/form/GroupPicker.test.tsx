/*
 * Opens the group picker in a browser and checks its tree: keyboard movement, the position told to
 * screen readers, the reported choice, and how many rows are drawn. The data is generated, with
 * groups and codes of the same shape. Since the list draws only a part of its rows, the tests wait
 * for rows to appear before they use them.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { GroupPicker } from './GroupPicker';

const named = (Text: string) => ({ Descriptions: [{ Language: 'en', Text }] });
const list = (name: string, length: number) =>
  Array.from({ length }, (_, place) => named(`${name} ${place + 1}`));
/**
 * All groups contain codes of the same names, so "Code 1" is only unique while a single group is
 * open.
 */
const groups = list('Group', 20).map(group => ({ ...group, Codes: list('Code', 100) }));

test('groups are a tree that the arrow keys open and close, and walk through', async () => {
  const change = vi.fn();
  show(<GroupPicker label="Damage" keyId="key" values={groups} onChange={change} />);
  await page.getByRole('combobox').click();
  // Without `exact`, "Group 2" would also find "Group 20".
  const entry = (name: string, more = {}) => page.getByRole('treeitem', { name, exact: true, ...more });
  const press = async (key: string, name: string, more = {}) => {
    await userEvent.keyboard(`{${key}}`);
    await expect.element(entry(name, more)).toHaveFocus();
  };
  await expect.element(entry('Group 1', { expanded: false })).toHaveFocus();
  await press('ArrowDown', 'Group 2');
  // A row far down may not be drawn yet, and `element()` throws if there is none, hence the wait.
  const focus = async (name: string) => {
    await expect.element(entry(name)).toBeInTheDocument();
    (entry(name).element() as HTMLElement).focus();
  };
  await focus('Group 20');
  await press('ArrowRight', 'Group 20', { expanded: true });
  await press('ArrowRight', 'Code 1');
  const { ariaLevel, ariaPosInSet, ariaSetSize } = entry('Code 1').element();
  expect([ariaLevel, ariaPosInSet, ariaSetSize]).toEqual(['2', '1', '100']);

  // From the last code of a long group, its name is many screens away.
  const isDrawn = () => {
    // Scrolls past the end, which stops at the last row. Code 1 must still be drawn there, or the
    // left arrow couldn't find the way to the group.
    page.getByRole('tree').element().scrollTop = 1e6;
    return [1, 50, 100].every(place => entry(`Code ${place}`).query());
  };
  await expect.poll(isDrawn).toBe(true);
  await focus('Code 100');
  await press('ArrowLeft', 'Group 20', { expanded: true });
  await press('ArrowLeft', 'Group 20', { expanded: false });

  // A finger opens a group, too, and chooses a code.
  await entry('Group 20').click();
  await entry('Code 2').click();
  // "Code 2" exists in each group; only the parent shows that it was taken from the right one.
  expect(change.mock.lastCall?.[0]).toMatchObject({ key: 'Code 2', value: { parent: groups[19] } });
});

test('a large tree with an open group only draws the rows around the shown ones', async () => {
  const values = list('Group', 500).map(group => ({ ...group, Codes: list('Code', 10) }));
  show(<GroupPicker label="Damage" keyId="key" values={values} />);
  await page.getByRole('combobox').click();
  const entries = page.getByRole('treeitem');
  await entries.nth(19).click();
  await expect.element(entries.nth(20)).toHaveAttribute('aria-level', '2');
  let drawn = 0;
  // Rows are drawn in batches. The count is final once two looks, half a second apart, find the
  // same number.
  const isComplete = () => {
    const former = drawn;
    drawn = entries.elements().length;
    return drawn === former;
  };
  await expect.poll(isComplete, { interval: 500 }).toBe(true);
  expect(drawn).toBeLessThan(100);
});
