/*
 * Opens two file choices at once and checks that each field stays in the page until its own choice
 * ends, be it with a file or a cancel.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { openChoice } from './chooseFiles';

test('the fields for files stay on the page while the user chooses, so that browsers keep them', async () => {
  const click = vi.spyOn(HTMLInputElement.prototype, 'click').mockReturnValue();
  onTestFinished(() => click.mockRestore());
  const findFields = () => [...document.querySelectorAll<HTMLInputElement>('[type=file]')];
  const choices = Promise.all([openChoice(['image/*']), openChoice(['image/*'])]);
  const [first, second] = findFields();

  const chosen = new DataTransfer();
  chosen.items.add(new File(['Valve'], 'valve.png'));
  // The second choice ends first, so a mix-up of the two answers would show.
  second?.dispatchEvent(new Event('cancel'));
  Object.assign(first as HTMLInputElement, { files: chosen.files });
  first?.dispatchEvent(new Event('change'));
  expect(await choices).toEqual([[expect.objectContaining({ name: 'valve.png' })], []]);
  expect(findFields()).toEqual([]);
});
