import { onTestFinished, vi } from 'vitest';

/** Answers the browser's choice of files with these, until the test ends. */
export function giveFiles(...files: File[]) {
  const chosen = new DataTransfer();
  for (const file of files) chosen.items.add(file);
  const open = vi.spyOn(HTMLInputElement.prototype, 'click');
  onTestFinished(() => open.mockRestore());
  open.mockImplementation(function (this: HTMLInputElement) {
    this.files = chosen.files;
    this.dispatchEvent(new Event('change'));
  });
}
