/*
 * Checks that the cleanup of an effect still runs when the same click both ends the need for it
 * and freezes the component.
 */
import { useEffect, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Button } from '~/components';
import { show } from '~tests/show';
import { Freeze } from './Freeze';

const stopGuarding = vi.fn();

function Form({ onLeave }: { onLeave: () => void }) {
  const [isEdited, setEdited] = useState(true);
  // While the form is edited, the effect's cleanup is `stopGuarding`, so React calls it when
  // `isEdited` turns false.
  useEffect(() => (isEdited ? stopGuarding : undefined), [isEdited]);
  const save = () => {
    // React batches both updates, so the form never renders as saved before it is frozen.
    setEdited(false);
    onLeave();
  };
  return <Button label="Save" onPress={save} />;
}

function Screens() {
  const [isLeft, setLeft] = useState(false);
  return (
    <Freeze isFrozen={isLeft}>
      <Form onLeave={() => setLeft(true)} />
    </Freeze>
  );
}

test('a form that is covered as soon as its input is stored no longer guards it', async () => {
  show(<Screens />);
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.element(page.getByRole('button', { name: 'Save' })).not.toBeInTheDocument();
  expect(stopGuarding).toHaveBeenCalledOnce();
});
