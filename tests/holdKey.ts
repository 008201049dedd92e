import { cdp } from 'vitest/browser';

const keys = {
  Enter: { key: 'Enter', code: 'Enter', text: '\r', windowsVirtualKeyCode: 13 },
  Space: { key: ' ', code: 'Space', text: ' ', windowsVirtualKeyCode: 32 },
};

/** Presses a key on what has the focus, and holds it. The answered functions let it press again, and release it. */
export async function holdKey(name: keyof typeof keys) {
  const send = (type: 'keyDown' | 'keyUp', autoRepeat = false) =>
    cdp().send('Input.dispatchKeyEvent', { ...keys[name], type, autoRepeat });
  await send('keyDown');
  return { repeat: () => send('keyDown', true), release: () => send('keyUp') };
}
