/*
 * Presses places in a rendered form as fingers and mice do, and checks which presses the guard
 * lets through. The events are made by hand, since the kind of pointer, the place, the pause and
 * the browser's count of clicks decide. The last test holds a key while the focus moves on.
 */
import { useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Button } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { Checkbox, View } from '~/kit';
import { holdKey } from '~tests/holdKey';
import { show } from '~tests/show';
import { guardDoublePresses } from './doublePress';

const boxes = ['Pump', 'Valve', 'Filter', 'Hose', 'Seal', 'Switch'];
const actions = ['Pause', 'Finish'].map(label => ({ label, value: label }));

function Order({ onAction }: { onAction: () => void }) {
  const [ticked, setTicked] = useState<unknown>([]);
  return (
    <View style={{ flex: 1 }}>
      <Checkbox options={boxes.map(value => ({ value }))} value={ticked} onChange={setTicked} />
      <ActionFooter actions={actions} submitLabel="Change" onSubmit={() => undefined} onAction={onAction} />
    </View>
  );
}

const wait = (time: number) => new Promise(resolve => setTimeout(resolve, time));

/** Presses what lies at a place. The browser says which one in a row of quick presses it is. */
function pressAt(x: number, y: number, pointerType: string, detail: number) {
  // The target is looked up anew for each press, so a second one meets whatever the first has put
  // there.
  const target = document.elementFromPoint(x, y);
  const press = { bubbles: true, cancelable: true, clientX: x, clientY: y, detail };
  // The guard learns the kind of pointer from this event, so it must come before the click.
  target?.dispatchEvent(new PointerEvent('pointerdown', { ...press, pointerType }));
  target?.dispatchEvent(new MouseEvent('click', press));
}

function middleOf(role: 'checkbox' | 'button', name: string): [x: number, y: number] {
  const { x, y, width, height } = page.getByRole(role, { name }).element().getBoundingClientRect();
  return [x + width / 2, y + height / 2];
}

// Android counts all quick presses up to 100 points apart, and iPhones none. Test tools press quickly with a mouse.
test.each([
  ['a finger on Android', 'touch', (count: number) => count, 200],
  ['a finger on an iPhone', 'touch', () => 1, 200],
  ['a mouse', 'mouse', (_: number, isSame = false) => (isSame ? 2 : 1), 0],
] as const)(
  'with %s, quick presses on neighbours count, and repetitions close and untick nothing',
  async (_, pointer, count, pause) => {
    onTestFinished(guardDoublePresses());
    const act = vi.fn();
    show(<Order onAction={act} />);
    await expect.element(page.getByRole('checkbox', { name: 'Pump' })).toBeVisible();
    const ticked = () =>
      boxes.filter(name => page.getByRole('checkbox', { name, checked: true }).elements().length);

    // The presses of a finger are 200 ms apart here, well within the 400 ms of a repetition. They
    // count because the next box is farther away than 24 points, even when Android's count has
    // reached 6.
    for (const [index, name] of boxes.entries()) {
      pressAt(...middleOf('checkbox', name), pointer, count(index + 1));
      await wait(pause);
    }
    await expect.poll(ticked).toEqual(boxes);

    await wait(500);
    const pump = middleOf('checkbox', 'Pump');
    // The first press unticks Pump. The second would tick it again, so it has to be dropped
    // although it meets the same box.
    for (const isSame of [false, true]) {
      pressAt(...pump, pointer, count(isSame ? 2 : 1, isSame));
      await wait(pause);
    }
    expect(ticked()).toEqual(boxes.slice(1));
    // The dropped press has renewed the guard's time, too. Without this pause, the next press of a
    // finger would be dropped as well.
    await wait(500);
    pressAt(...pump, pointer, 1);
    await expect.poll(ticked).toEqual(boxes);

    const change = middleOf('button', 'Change');
    pressAt(...change, pointer, 1);
    await wait(pause);
    pressAt(...change, pointer, count(2, true));
    await expect.element(page.getByRole('menuitem', { name: 'Finish' })).toBeVisible();
    expect(act).not.toHaveBeenCalled();
  },
);

test('the second press is ignored, too, if the first one has closed a foreign page', async () => {
  onTestFinished(guardDoublePresses());
  show(<Order onAction={() => undefined} />);
  await expect.element(page.getByRole('button', { name: 'Change' })).toBeVisible();
  const change = middleOf('button', 'Change');
  // The guard has heard no press before this one, so it goes by the browser's count of 2.
  pressAt(...change, 'touch', 2);
  await wait(200);
  expect(page.getByRole('menu').elements()).toHaveLength(0);
  await wait(500);
  pressAt(...change, 'touch', 1);
  await expect.element(page.getByRole('menu')).toBeVisible();
});

test.each([
  ['Enter', ['More', 'More', 'Delete'], '\n\n'],
  ['Space', [], '  '],
] as const)(
  'a held key presses nothing to which the focus has moved, but types: %s',
  async (key, wanted, typed) => {
    const pressed: string[] = [];
    show(
      <View>
        {['More', 'Delete'].map(label => (
          <Button key={label} label={label} onPress={() => pressed.push(label)} />
        ))}
        <textarea aria-label="Note" />
      </View>,
    );
    const note = page.getByRole('textbox', { name: 'Note' });
    await expect.element(note).toBeVisible();
    const [more, remove] = page.getByRole('button').elements() as HTMLElement[];
    const field = note.element() as HTMLElement;
    // Enter presses More at once and again on the first repeat, and Delete once by a new press.
    // The repeats after a move press nothing, but the two in the field type. A button takes Space
    // only when the key is let go, and by then the focus is elsewhere.
    for (const [first, next] of [
      [more, remove],
      [remove, field],
    ]) {
      first?.focus();
      const { repeat, release } = await holdKey(key);
      if (first === more) await repeat();
      next?.focus();
      await repeat();
      await repeat();
      await release();
    }
    expect(pressed).toEqual(wanted);
    expect(note.element()).toHaveValue(typed);
  },
);
