/** Some back ends pad ids with zeros: 1002 and 00001002 are the same product, 81002 is another one. */
export const withoutZeros = (id = '') => id.replace(/^0+(?=.)/, '');

/** The entry with this id, or else the one whose id only has other leading zeros. */
export const findById = <Entry>(
  entries: readonly Entry[],
  id: string | undefined,
  idOf: (entry: Entry) => string | undefined,
): Entry | undefined =>
  id
    ? (entries.find(entry => idOf(entry) === id) ??
      entries.find(entry => withoutZeros(idOf(entry)) === withoutZeros(id)))
    : undefined;

export const isSameProduct = (one: string | undefined, other: string | undefined) =>
  withoutZeros(one) === withoutZeros(other);
