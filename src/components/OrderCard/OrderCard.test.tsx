import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { EWorkOrderDetailsFields, type RecordOf } from '~/schema';
import type { Records } from '~host/cloud';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { OrderCard } from './OrderCard';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const text = (Text: string) => [{ Language: 'EN', Text }];
const ada = { Email: 'ada@example.com', MainOrganizationId: 'north', FirstName: 'Ada' };

async function showCard(order: RecordOf<'WorkOrder'> = {}, more: Records = {}) {
  app = await startWithOrder({
    User: [{ ...ada, Roles: [{ RoleAssignmentId: 'all' }] }, { Email: 'bob@example.com', FirstName: 'Bob' }],
    RoleAssignment: [{ RoleAssignmentId: 'all', Type: 'MOBILE', IsAdmin: true }],
    Priority: [{ PriorityId: 'HIGH', Color: '#AD4600', Descriptions: text('High') }],
    StatusType: ['OPEN', 'REJECTED'].map(id => ({
      StatusTypeId: id,
      Color: '#1565C0',
      Descriptions: text(id),
    })),
    ...more,
  });
  show(
    <Provider store={app.store}>
      <NavigationContainer>
        <OrderCard assignmentId="pump-ada" onPress={() => undefined} />
      </NavigationContainer>
    </Provider>,
  );
}
