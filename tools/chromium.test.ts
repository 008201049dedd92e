/*
 * Checks that `chromium` finds a browser through each of several environment variables, using an
 * empty file in a temporary folder, since only its existence matters.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { chromium } from './chromium.mjs';

it.each([
  ['PATH', 'chromium'],
  ['LOCALAPPDATA', 'Google/Chrome/Application/chrome.exe'],
  ['ProgramFiles(x86)', 'Microsoft/Edge/Application/msedge.exe'],
  ['LOCALAPPDATA', 'Chromium/Application/chrome.exe'],
  ['HOME', 'Applications/Google Chrome.app/Contents/MacOS/Google Chrome'],
])('the browser for tests is found below the folder in %s', (variable, name) => {
  const folder = mkdtempSync(join(tmpdir(), 'chromium-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const browser = join(folder, name);
  mkdirSync(dirname(browser), { recursive: true });
  writeFileSync(browser, '');
  // Cleared first, so that a browser installed on this machine isn't found instead. `HOME` can
  // stay, because its folders are searched last.
  for (const other of ['CHROMIUM', 'PATH', 'LOCALAPPDATA', 'ProgramFiles', 'ProgramFiles(x86)'])
    vi.stubEnv(other, undefined);
  vi.stubEnv(variable, folder);
  expect(chromium()).toBe(browser);
});
