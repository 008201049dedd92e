import type { PoolName } from './pools';

/** The simple types of fields, by the names that are used in `records`. */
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
 * The type of a field: a simple type, `['text']` for a list of texts, `{ … }` for a nested record, `[{ … }]` for a list
 * of records, or `{ '*': … }` for a map whose keys are data.
 */
export type Field = keyof Plain | readonly [Field] | Fields;
export type Fields = { readonly [name: string]: Field };

/** The TypeScript type of a field's value. */
export type ValueOf<F> = F extends keyof Plain
  ? Plain[F]
  : F extends readonly [infer Entry]
    ? ValueOf<Entry>[]
    : F extends { readonly '*': infer Entry }
      ? { [key: string]: ValueOf<Entry> }
      : { -readonly [Name in keyof F]?: ValueOf<F[Name]> };

/** A kind of record with its key field, its fields and the columns for queries. */
export interface Kind {
  readonly key: string;
  readonly fields: Fields;
  /**
   * The columns of the pool's table, in the back end's order. A name stands for a field of the record or of one of its
   * common blocks. Other columns need a path: `{ ProductId: 'PlannedProducts.ProductId' }`.
   */
  readonly columns: readonly (string | { readonly [name: string]: string | readonly string[] })[];
  /** Further columns that the app needs, but that the back end's list lacks. The key is always added. */
  readonly moreColumns?: readonly string[];
}
/** Kinds of records by their pools, which `pools.ts` lists. */
export type Kinds = { readonly [Pool in PoolName]?: Kind };
