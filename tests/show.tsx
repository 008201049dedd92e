import '~/dev/gallery/launch';
import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { onTestFinished } from 'vitest';
import { CorvaneProvider } from '~/kit';

/**
 * Renders components in the browser until the test ends, inside the kit's provider as in the app. Answers a function
 * that renders them again with other properties.
 */
export function show(content: ReactNode) {
  const element = document.body.appendChild(document.createElement('div'));
  element.style.cssText = 'display: flex; height: 100vh';
  const root = createRoot(element);
  const render = (content: ReactNode) => root.render(<CorvaneProvider>{content}</CorvaneProvider>);
  render(content);
  onTestFinished(() => {
    root.unmount();
    element.remove();
  });
  return render;
}
