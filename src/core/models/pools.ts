import { ClientContext, DataManager } from '~/platform';
import type { PoolName } from '~/schema';
import { Api } from '../api';
import { createModel } from '../store';

type TableNames = { [Pool in PoolName]?: string };

const initialState: TableNames = {};

/** The names of the pools' tables, for queries that join them. */
export const pools = createModel({
  state: initialState,

  reducers: {
    setPools: (_, tableNames: TableNames) => tableNames,
    // The tables have the same names for every user.
    'app/reset': state => state,
  },

  effects: dispatch => ({
    /** Each reload calls this. The host is only asked for names that aren't known yet: they stay the same until a restart. */
    async getPools(_: undefined, { pools: known }): Promise<void> {
      const pools = await DataManager.listBusinessObjectPools(ClientContext.CurrentApplication);
      const names = pools.map(async ({ poolname }) => [
        poolname,
        known[poolname] ?? (await Api.getDatabaseTable(poolname)),
      ]);
      dispatch.pools.setPools(Object.fromEntries(await Promise.all(names)));
    },
  }),
});
