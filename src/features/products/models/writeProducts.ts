import { saveWithDrafts } from '~/core/drafts';
import { ask } from '~/core/questions';
import { report } from '~/core/report';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { writeProductForms } from '~/models/checklists/productForms';
import { isComplete } from '../rules/ledger';
import { selectIsStaged, selectStaged } from './orderParts';

/**
 * Stores the staged changes to the parts of the open order, also to those that aren't in stock, and tells the user so once.
 * Units without a serial number can't be stored. The user can drop them or go back; then this answers false.
 */
export async function writeProducts(): Promise<boolean> {
  if (!selectIsStaged(store.getState())) return true;
  const { products, productConfirmations } = store.dispatch;
  const staged = selectStaged(store.getState());
  const complete = staged.filter(isComplete);
  if (complete.length < staged.length) {
    if (!(await askToDrop())) return false;
    const assignmentId = store.getState().workOrderSchedulingAssignment.selectedId;
    products.setStaged({ assignmentId, entries: complete });
  }
  // At a new status of the order, the form for parts stays open.
  await saveWithDrafts(async () => {
    const lines = complete.length ? await productConfirmations.addStagedProductConfirmations() : 0;
    const forms = await writeProductForms();
    if (lines || forms) report('info', 'notifications:product.added');
  });
  return true;
}

function askToDrop() {
  const t = getGlobalT('commons');
  const [title, text] = [t('invalidComponentExchange.title'), t('invalidComponentExchange.subtitle')];
  return ask(title, text, { text: t('confirm') });
}
