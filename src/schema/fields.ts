/** The plain values that a field can hold, by the names that the tables of records use. */
interface Plain {
  text: string;
  number: number;
  /** A number written as text. */
  digits: string;
  /** Milliseconds since 1970. */
  time: number;
  flag: boolean;
  anything: unknown;
  'text or null': string | null;
  'texts or null': string[] | null;
  'text or texts': string | string[];
  'number or null': number | null;
  'number or text': number | string;
}

/**
 * What a field holds: a plain value, `['text']` a list of texts, `{ … }` a nested record, `[{ … }]` a list of
 * records, or `{ '*': … }` a map whose keys are data.
 */
export type Field = keyof Plain | readonly [Field] | Fields;
export type Fields = { readonly [name: string]: Field };

/** The value of such a field. */
export type ValueOf<F> = F extends keyof Plain
  ? Plain[F]
  : F extends readonly [infer Entry]
    ? ValueOf<Entry>[]
    : F extends { readonly '*': infer Entry }
      ? { [key: string]: ValueOf<Entry> }
      : { -readonly [Name in keyof F]?: ValueOf<F[Name]> };

/** A kind of record: the field by which its pool keeps it, its fields, and what its pool can be queried by. */
export interface Kind {
  readonly key: string;
  readonly fields: Fields;
  /**
   * The columns of the pool's table, in its order. A plain name is a field of the record or of one of its
   * common blocks; for any other column the table says where it comes from:
   * `{ ProductId: 'PlannedProducts.ProductId' }`.
   */
  readonly columns: readonly (string | { readonly [name: string]: string | readonly string[] })[];
  /** Columns that are asked for as well though the back end's list lacks them. The key always is. */
  readonly moreColumns?: readonly string[];
}
export type Kinds = { readonly [name: string]: Kind };
