export const capitalizeFirstLetter = (text = '') => text.charAt(0).toUpperCase() + text.slice(1);

export const toLowerFirstLetter = (text = '') => text.charAt(0).toLowerCase() + text.slice(1);

/**
 * Whether one of the values contains the search text, ignoring upper and lower case. An empty search matches
 * everything.
 */
export const matchesSearch = (search: string, ...values: unknown[]) =>
  !search ||
  values.some(value =>
    String(value ?? '')
      .toLowerCase()
      .includes(search.toLowerCase()),
  );
