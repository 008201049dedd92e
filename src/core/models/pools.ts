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
    async getPools(): Promise<void> {
      const pools = await DataManager.listBusinessObjectPools(ClientContext.CurrentApplication);
      const names = pools.map(async ({ poolname }) => [poolname, await Api.getDatabaseTable(poolname)]);
      dispatch.pools.setPools(Object.fromEntries(await Promise.all(names)));
    },
  }),
});
