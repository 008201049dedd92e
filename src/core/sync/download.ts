import { inTurns } from '../async';
import { store } from '../store';

/**
 * Wrap every download of records in this. Orders on which the user works stay on the device, even if the office gives them
 * to somebody else or deletes them meanwhile.
 */
export const keepWork = <Answer>(download: () => Promise<Answer>): Promise<Answer> =>
  inTurn(async () => {
    const { noteWork, restoreWork } = store.dispatch.orders;
    await noteWork();
    try {
      return await download();
    } finally {
      await restoreWork();
    }
  });

/** While one download takes an order away, the next must not note what is left of it. */
const inTurn = inTurns();
