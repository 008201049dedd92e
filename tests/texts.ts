/** The texts of a part of the catalogue, each with its key. */
export const textsOf = (texts: object, start = ''): [key: string, text: string][] =>
  Object.entries(texts).flatMap(([name, text]) =>
    typeof text === 'object' ? textsOf(text, `${start}${name}.`) : [[start + name, text]],
  );
