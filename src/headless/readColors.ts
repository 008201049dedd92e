/** Two hexadecimal digits for an opacity in percent, to follow the six of a colour. */
const alphaDigits = (percent: number) =>
  Math.round((255 * percent) / 100)
    .toString(16)
    .toUpperCase()
    .padStart(2, '0');

/** Finds the colours of a theme by their names. A colour given as a value stays as it is. */
export function readColors(colors: Record<string, string>) {
  const colorValue = (color: string) => colors[color] ?? color;
  const hexToRGBA = (color: string | undefined, percent: number) =>
    color ? colorValue(color) + alphaDigits(percent) : '';
  return { colorValue, hexToRGBA };
}
