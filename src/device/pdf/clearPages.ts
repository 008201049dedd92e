/** Removes the pages from an element. Their pictures are large, and the browser would keep them until it tidies up. */
export function clearPages(container: HTMLElement) {
  for (const canvas of container.querySelectorAll('canvas')) canvas.width = 0;
  container.replaceChildren();
}
