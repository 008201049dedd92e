import { bench, describe } from 'vitest';
import { BOQueryBuilder, DataManager } from '~/platform';
import { startApp } from '~tests/app';
import { manyOrders } from '~tests/manyOrders';
import { Api } from '.';

await startApp({ records: manyOrders() });

describe('2,000 orders read', () => {
  bench('as the host answers them', async () => {
    await DataManager.queryBusinessObjects(new BOQueryBuilder('WorkOrder').build());
  });
  bench('in the form that their kind describes', async () => {
    await Api.get('WorkOrder');
  });
});
