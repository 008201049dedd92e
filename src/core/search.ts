/** A piece of SQL with the values of its placeholders. */
export type Condition = [sql: string, ...values: string[]];

/** A word that the user is looking for, in upper or lower case. */
interface Word {
  /** Whether it is in a text that `joinTexts` has made. */
  isIn: (text: string) => boolean;
  /** The same for the columns of a query. */
  isInOneOf: (columns: string[]) => Condition;
}

/**
 * Answers whether a row of a list matches a search. Pass all texts that the row shows: each word of the search has to be
 * in one of them. An empty search matches everything.
 *
 *     const isFound = searchFor(search);
 *     rows.filter(({ id, title }) => isFound(id, title));
 */
export function searchFor(search: string): (...texts: unknown[]) => boolean {
  const words = toWords(search);
  return (...texts) => {
    const text = joinTexts(...texts);
    return words.every(word => word.isIn(text));
  };
}

export const joinTexts = (...texts: unknown[]) => texts.join('\n').toLowerCase();

/** The same search in the columns of a query. */
export function contains(columns: string[], search: string): Condition {
  const conditions = toWords(search).map(word => word.isInOneOf(columns));
  return [
    conditions.map(([sql]) => sql).join(' AND ') || 'TRUE',
    ...conditions.flatMap(([, ...values]) => values),
  ];
}

/**
 * The words of a search. Beside others, a number has to be the beginning of one: otherwise "pump 1" would find all pumps,
 * since long numbers contain most digits.
 */
export function toWords(search: string): Word[] {
  const words = search.split(/\s+/).filter(Boolean);
  return words.map(word => (words.length > 1 && /^\d+$/.test(word) ? toNumber(word) : toPart(word)));
}

function toPart(word: string): Word {
  const small = word.toLowerCase();
  // SQLite's LIKE only ignores the case of the letters from A to Z.
  const isPlain = /^[\x20-\x7e]*$/.test(word);
  const pattern = isPlain
    ? `%${word.replace(/[\\%_]/g, '\\$&')}%`
    : `*${Array.from(word, toEitherCase).join('')}*`;
  return {
    isIn: text => text.includes(small),
    isInOneOf: columns =>
      inOneOf(columns, column => `${column} ${isPlain ? `LIKE ? ESCAPE '\\'` : 'GLOB ?'}`, pattern),
  };
}

/** Zeros before a number don't count, since ids are shown without them. */
function toNumber(word: string): Word {
  const start = new RegExp(`(^|[^1-9])${word}`);
  return {
    isIn: text => start.test(text),
    isInOneOf: columns => inOneOf(columns, column => `' ' || ${column} GLOB ?`, `*[^1-9]${word}*`),
  };
}

const inOneOf = (columns: string[], toSql: (column: string) => string, pattern: string): Condition => [
  `(${columns.map(toSql).join(' OR ')})`,
  ...columns.map(() => pattern),
];

/** The part of a GLOB pattern that finds a letter in upper and lower case, or a sign as it is. */
function toEitherCase(letter: string): string {
  const [small, capital] = [letter.toLowerCase(), letter.toUpperCase()];
  // The capital of "ß" is "SS".
  if (small !== capital && small.length === capital.length) return `[${small}${capital}]`;
  return '*?['.includes(letter) ? `[${letter}]` : letter;
}
