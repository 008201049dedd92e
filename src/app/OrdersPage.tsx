/*
 * Reads the scheduled orders from the device and lists them by start date, below a login form and
 * a sync button. Both buttons go through `run`, which performs its step and then reads the orders
 * again, so the list follows what the step has changed.
 */
import { useEffect, useState } from 'react';
import { Button, FlatList, Text, TextInput, View } from 'react-native';
import {
  BOQueryBuilder,
  BOQueryUtils,
  DataManager,
  IntegrationCallDataBuilder,
  SyncManager,
  SyncType,
} from '~/platform';
import { Pool, type RecordOf } from '~/schema';

/**
 * The query's answer is cast to this shape unchecked: one record of both joined pools, under the
 * pool's name.
 */
interface Row {
  WorkOrder: RecordOf<'WorkOrder'>;
  WorkOrderSchedulingAssignment: RecordOf<'WorkOrderSchedulingAssignment'>;
}

const columnOf = async (pool: Pool, column: string) =>
  BOQueryUtils.createExpression(await DataManager.getBusinessObjectTablename(pool), column);

async function readOrders(): Promise<Row[]> {
  const order = await columnOf(Pool.WorkOrder, 'OrderId');
  const assigned = await columnOf(Pool.WorkOrderSchedulingAssignment, 'OrderId');
  // The part before the dot is the table to join. If `order` were `A.OrderId` and `assigned`
  // `B.OrderId`, this would give `JOIN A ON A.OrderId = B.OrderId`.
  const query = new BOQueryBuilder(Pool.WorkOrderSchedulingAssignment)
    .setJoins([`JOIN ${order.split('.')[0]} ON ${order} = ${assigned}`])
    .setOrderBy(await columnOf(Pool.WorkOrderSchedulingAssignment, 'StartDate'));
  return Array.from((await DataManager.queryBusinessObjects(query.build())).values()) as unknown as Row[];
}

async function logIn(email: string, password: string) {
  const login = new IntegrationCallDataBuilder('login-user').setPayload({ email, password }).build();
  const answer = await SyncManager.callIntegration(login, true);
  // An answer without a response or a status counts as 500, so it fails too. A status of 200
  // passes, 401 throws with the message of the response.
  const { status = 500, message } = answer?.integrationCallResult.responseObject ?? {};
  if (status >= 300) throw new Error(message);
}

/** Lists the orders on the device. It stands in for the app until that has screens. */
export function OrdersPage() {
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [orders, setOrders] = useState<Row[]>([]);
  const [problem, setProblem] = useState('');

  // An old problem disappears only after the step and the reading have both succeeded. If either
  // fails, the orders shown before stay.
  const run = (step: () => Promise<unknown>) =>
    step()
      .then(readOrders)
      .then(setOrders)
      .then(() => setProblem(''))
      .catch(failure => setProblem(String(failure)));

  useEffect(() => void readOrders().then(setOrders), []);

  return (
    <View style={{ padding: 16, gap: 8, maxWidth: 560 }}>
      <TextInput placeholder="E-mail" value={email} onChangeText={setEmail} />
      <TextInput placeholder="Password" value={password} onChangeText={setPassword} secureTextEntry />
      <Button title="Log in" onPress={() => run(() => logIn(email, password))} />
      <Button title="Sync" onPress={() => run(() => SyncManager.startSync(SyncType.FullSync))} />
      <Text>{problem}</Text>
      <FlatList
        data={orders}
        keyExtractor={row => row.WorkOrderSchedulingAssignment.WorkOrderSchedulingAssignmentId ?? ''}
        renderItem={({ item: { WorkOrder, WorkOrderSchedulingAssignment } }) => (
          <Text>
            {new Date(WorkOrderSchedulingAssignment.StartDate ?? 0).toLocaleString()} – {WorkOrder.ExternalId}{' '}
            {WorkOrder.Title}
          </Text>
        )}
      />
    </View>
  );
}
