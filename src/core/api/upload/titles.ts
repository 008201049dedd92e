import { hasUnsentRecords } from '~/device/account';
import { changeVariables, GlobalContext } from '../../globalContext';
import { getNumberedTitle } from '../../labels';
import { store } from '../../store';

/** The titles of orders with their numbers, by their own ids and by those of their assignments. */
export type Titles = Record<string, string | undefined>;

const variable = () => `titles~${store.getState().app.user.Email}`;

/** The orders that were on the device before the last download, and older ones as long as something is to be sent. */
export const readTitles = async () => (await GlobalContext.read<Titles>(variable())) ?? {};

/**
 * Call this before each download. It can remove an order although the user still has to hear about it: the cloud may
 * refuse what was recorded there, and the time of a running timer is to be booked.
 */
export const noteTitles = () =>
  changeVariables(async () => {
    const { orders, workOrderSchedulingAssignment } = store.getState();
    // After the start they may not be loaded yet.
    if (!Object.keys(orders.byId).length) return;
    const titles: Titles = {};
    for (const { OrderId = '', ...order } of Object.values(orders.byId))
      titles[OrderId] = getNumberedTitle(OrderId, order);
    for (const [id, { OrderId = '' }] of Object.entries(workOrderSchedulingAssignment.byId))
      if (titles[OrderId]) titles[id] = titles[OrderId];
    const known = await readTitles();
    const next = (await hasUnsentRecords()) ? { ...known, ...titles } : titles;
    if (JSON.stringify(next) !== JSON.stringify(known)) await GlobalContext.write(variable(), next);
  });
