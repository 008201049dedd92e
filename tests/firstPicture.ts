/**
 * Waits until any of these elements are there, and answers the frames of all that the browser then shows at once. What
 * follows in the background comes later. Call it before the elements are drawn.
 */
export const getFirstPicture = (selector: string) =>
  new Promise<DOMRect[]>(resolve => {
    const watch = new MutationObserver(() => {
      const found = [...document.querySelectorAll(selector)];
      if (!found.length) return;
      watch.disconnect();
      resolve(found.map(element => element.getBoundingClientRect()));
    });
    watch.observe(document.body, { childList: true, subtree: true });
  });
