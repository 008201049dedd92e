import type { TextKey } from '~/i18n';
import { orThrow } from './api';
import { dialogs } from './dialogs';
import { isStorageFull } from './helpers/errors';
import { showFailure } from './showFailure';

/** Tells the user the result of an action: `report('error', 'notifications:workOrder.error')`. */
export const report: typeof dialogs.showToast = (kind, text) => dialogs.showToast(kind, text);

/**
 * For effects that write. If nothing was stored, this tells the user and throws, so that no message of success follows
 * and the form keeps its input:
 *
 *     await orReport(editRecord('Comment', id, { Text }, started));
 *     report('info', 'notifications:comments.added');
 */
export async function orReport<Answer>(
  written: Answer | Promise<Answer>,
  text: TextKey = 'screens:Error.description',
): Promise<NonNullable<Answer>> {
  try {
    return await orThrow(written);
  } catch (failure) {
    if (isStorageFull(failure)) showFailure(failure);
    else report('error', text);
    throw failure;
  }
}
