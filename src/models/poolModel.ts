import { Api } from '~/core/api';
import { createModel, type Dispatch } from '~/core/store';
import type { KindName, RecordOf } from '~/schema';

type ById<Kind extends KindName> = Record<string, RecordOf<Kind>>;

interface PoolModel<Pool extends KindName, Name extends string> {
  state: ById<Pool>;
  reducers: { [Set in `set${Name}`]: (state: ById<Pool>, records: ById<Pool>) => ById<Pool> };
  effects: (dispatch: Dispatch) => { [Get in `get${Name}`]: () => Promise<void> };
}

/**
 * A model that holds all records of a pool by their keys, as for most reference data. The name becomes part of its two
 * actions:
 *
 *     export const commentTypes = createPoolModel('CommentType', 'CommentTypes');
 *
 *     dispatch.commentTypes.getCommentTypes(); // reads the pool and passes the records to setCommentTypes
 */
export const createPoolModel = <Pool extends KindName, Name extends string>(pool: Pool, name: Name) =>
  createModel({
    state: {},

    reducers: {
      [`set${name}`]: (_, records: ById<Pool>) => records,
    },

    effects: () => ({
      /** `this` holds the actions of this model. */
      async [`get${name}`](this: Record<string, (records: object) => void>): Promise<void> {
        const found = await Api.get(pool);
        if (found) this[`set${name}`]?.(Object.fromEntries(found));
      },
    }),
  }) as unknown as PoolModel<Pool, Name>;
