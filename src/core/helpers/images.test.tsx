/*
 * Checks how an encoded picture is measured and its shape judged.
 */
import { expect, it } from 'vitest';
import { getImageDimensions, getIsLongImage } from './images';

it('measures the picture in a blob', async () => {
  const base64Data = btoa('<svg xmlns="http://www.w3.org/2000/svg" width="30" height="10"/>');
  const size = await getImageDimensions({ base64Data, mimeType: 'image/svg+xml' });
  expect(size).toEqual({ width: 30, height: 10 });
  // 30 / 10 is 3, above the limit of 2.
  expect(getIsLongImage(size)).toBe(true);
  // Data that can't be measured must give undefined, not a rejection.
  expect(await getImageDimensions({ base64Data: 'AAAA', mimeType: 'image/png' })).toBeUndefined();
});
