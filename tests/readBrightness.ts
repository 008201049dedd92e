import { page } from 'vitest/browser';

/** The brightness at the upper or the lower edge of an element, as it is seen. */
export async function readBrightness(element: Element, edge: 'top' | 'bottom' = 'top') {
  const image = new Image();
  image.src = `data:image/png;base64,${await page.screenshot({ element, save: false })}`;
  await image.decode();
  const context = new OffscreenCanvas(1, 1).getContext('2d');
  context?.drawImage(image, -5, edge === 'top' ? -5 : 5 - image.height);
  return context?.getImageData(0, 0, 1, 1).data[0];
}
