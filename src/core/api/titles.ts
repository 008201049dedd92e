import { hasUnsentRecords } from '~/device/account';
import { changeVariables, GlobalContext } from '../globalContext';
import { store } from '../store';

/** The titles of orders, by their own ids and by those of their assignments. */
type Titles = Record<string, string | undefined>;

const variable = () => `titles~${store.getState().app.user.Email}`;

export const readTitles = async () => (await GlobalContext.read<Titles>(variable())) ?? {};

/**
 * Call this before each download. It can take an order away while something about it is still to be sent. If the cloud then
 * refuses that, the user is told the order's title.
 */
export const noteTitles = () =>
  changeVariables(async () => {
    const { orders, workOrderSchedulingAssignment } = store.getState();
    const titles: Titles = {};
    for (const { OrderId = '', Title } of Object.values(orders.byId)) titles[OrderId] = Title;
    for (const [id, { OrderId = '' }] of Object.entries(workOrderSchedulingAssignment.byId))
      if (titles[OrderId]) titles[id] = titles[OrderId];
    const known = await readTitles();
    const next = (await hasUnsentRecords()) ? { ...known, ...titles } : titles;
    if (JSON.stringify(next) !== JSON.stringify(known)) await GlobalContext.write(variable(), next);
  });
