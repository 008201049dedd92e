import { join } from 'node:path';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig, mergeConfig } from 'vitest/config';
import { cameraArguments, showToCamera } from './tests/fakeCamera.ts';
import { chromium } from './tools/chromium.mjs';
import base from './vite.config.ts';

// Tests use the same time zone and language on every machine. Chromium follows LANGUAGE, Node the other.
process.env.TZ = 'Europe/Berlin';
process.env.LANGUAGE = process.env.LC_ALL = 'en_US.UTF-8';

/** The time zone in which it is noon. Its sign is that of a distance to the west. */
const hoursWest = new Date().getUTCHours() - 12;
const noon = `Etc/GMT${hoursWest < 0 ? '' : '+'}${hoursWest}`;

/** How often a failed test in a browser runs again. */
const retry = Number(process.env.BROWSER_RETRIES ?? 0);

/** What the camera sees in tests of screens. Journeys have their own cameras. */
const camera = join(import.meta.dirname, 'node_modules/.camera.y4m');
await showToCamera(camera, 'Valve');

export default mergeConfig(
  base,
  defineConfig({
    test: {
      // Long time-outs, since the machine may be busy. Some files start the whole app before their tests.
      testTimeout: 120_000,
      hookTimeout: 120_000,
      expect: { poll: { timeout: 45_000 } },
      projects: [
        {
          extends: true,
          test: { name: 'node', include: ['{src,host,tools}/**/*.test.ts'], environment: 'node' },
        },
        {
          extends: true,
          test: {
            name: 'screens',
            include: ['src/**/*.test.tsx'],
            retry,
            browser: {
              enabled: true,
              headless: true,
              screenshotFailures: false,
              provider: playwright({
                launchOptions: {
                  executablePath: chromium(),
                  // The browser grants the camera without a question.
                  args: [...cameraArguments(camera), '--use-fake-ui-for-media-stream'],
                },
                // On Windows, Chrome ignores TZ.
                contextOptions: { timezoneId: process.env.TZ },
              }),
              instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
            },
          },
        },
        {
          extends: true,
          test: {
            name: 'journeys',
            include: ['tests/journeys/**/*.test.ts'],
            environment: 'node',
            // They run where it is noon, also their browsers. So the work of the last minutes is always that of one day,
            // and what the demo has planned and booked for the morning is over.
            env: { TZ: noon },
            testTimeout: 180_000,
            retry,
            // Each journey starts a browser. So those of a file run one after the other, also the concurrent ones.
            maxConcurrency: 1,
          },
        },
        {
          extends: true,
          test: {
            name: 'speed',
            include: ['{host,tests}/**/*.speed.ts'],
            environment: 'node',
            testTimeout: 600_000,
          },
        },
      ],
    },
  }),
);
