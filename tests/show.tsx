import '~/dev/gallery/launch';
import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { onTestFinished } from 'vitest';
import { CorvaneProvider } from '~/kit';

/** Shows blocks in the browser, under the kit's root as in the app, until the test ends. */
export function show(content: ReactNode) {
  const element = document.body.appendChild(document.createElement('div'));
  element.style.cssText = 'display: flex; height: 100vh';
  const root = createRoot(element);
  root.render(<CorvaneProvider>{content}</CorvaneProvider>);
  onTestFinished(() => {
    root.unmount();
    element.remove();
  });
}
